#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

// Keeps pictures between two starts of the game, in the user's cache folder. Anything in there may be missing, old or
// damaged; then it tells of nothing, and the picture is made again.
class PictureCache {
public:
    PictureCache();

    // A name says what a picture shows and, after a dash, from what it was made: "toadstool-4f3a". Saving one
    // removes those that show the same but were made from something else.
    std::optional<std::string> Load(const std::string& name) const;
    void Save(const std::string& name, const std::string& bytes);

private:
    std::string folder;
};
