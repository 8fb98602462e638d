#pragma once

#include <glm/vec2.hpp>

#include <array>
#include <cstdint>
#include <vector>

// What a frame shows, told by one hash for each of its tiles. Compared with the frame before, it tells which parts have
// to be drawn anew. Places are those of clip space: from -1, -1 in the lower left to 1, 1.
class Look {
public:
    void Begin(glm::ivec2 frameSize, std::uint64_t ground);        // of all tiles
    void Add(glm::vec2 low, glm::vec2 high, std::uint64_t thing);  // in the order of drawing

    struct Part {  // in pixels
        glm::ivec2 low, high;
    };
    std::vector<Part> ChangesSince(const Look& before) const;

private:
    static constexpr int columns = 20, rows = 36;
    glm::ivec2 frameSize{0, 0};
    std::array<std::uint64_t, columns * rows> tiles{};
};

// Of a value without gaps, by whole steps of 8 bytes. It is the same in every start: the cache names pictures by it.
std::uint64_t HashBytes(const void* bytes, std::size_t count);
