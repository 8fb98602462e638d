#pragma once

#include <cstdint>
#include <cstring>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Workshop {

// Keeps pictures, and the light of rooms. The build has made most of them; new ones wait for the next start of the game
// in the user's cache folder. Anything in either may be missing, old or damaged; then it tells of nothing, and the picture
// is made again.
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
    std::uint64_t hash = 0;
    const char* bytes = reinterpret_cast<const char*>(items.data());
    for (std::size_t i = 0; i + 8 <= items.size() * sizeof(T); i += 8) {
        std::uint64_t part;
        std::memcpy(&part, bytes + i, sizeof part);
        hash = (hash ^ part) * 0x9e3779b97f4a7c15;
        hash ^= hash >> 32;
    }
    return hash;
}

}
