#pragma once

#include "engine/picture/look.h"

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Workshop {

// Keeps pictures, and the light of rooms. The build has made most of them; new ones wait for the next start of the game
// in the user's cache folder. Anything in either may be missing, old or damaged; such a picture is treated as if there were
// none, and made again.
class PictureCache {
public:
    PictureCache();

    // A name says what a picture shows and, after a dash, from what it was made: "toadstool-4f3a". Saving one
    // removes those that show the same but were made from something else.
    std::optional<std::string> Load(const std::string& name) const;
    bool Has(const std::string& name) const;
    void Save(const std::string& name, const std::string& bytes);

    std::string folder;       // for new ones
    const std::string built;  // the build's

private:
    std::optional<std::set<std::string>> files;  // in the folder, as soon as one is saved
};

// Tells from what a picture was made. T has no gaps.
template <class T>
std::uint64_t Hash(const std::vector<T>& items) {
    return HashBytes(items.data(), items.size() * sizeof(T));
}

}
