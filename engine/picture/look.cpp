#include "engine/picture/look.h"

#include <glm/common.hpp>
#include <glm/vector_relational.hpp>

#include <algorithm>
#include <cstring>

static void MixIn(std::uint64_t& hash, std::uint64_t part) {
    hash = (hash ^ part) * 0x9e3779b97f4a7c15;
    hash ^= hash >> 32;
}

std::uint64_t HashBytes(const void* bytes, std::size_t count) {
    std::uint64_t hash = 0;
    for (std::size_t i = 0; i + 8 <= count; i += 8) {
        std::uint64_t part;
        std::memcpy(&part, static_cast<const char*>(bytes) + i, sizeof part);
        MixIn(hash, part);
    }
    return hash;
}

void Look::Begin(glm::ivec2 newSize, std::uint64_t ground) {
    frameSize = newSize;
    tiles.fill(ground);
}

void Look::Add(glm::vec2 low, glm::vec2 high, std::uint64_t thing) {
    const glm::vec2 count(columns, rows);
    const glm::ivec2 first(glm::clamp(glm::floor((low + 1.0f) / 2.0f * count), glm::vec2(0), count));
    const glm::ivec2 end(glm::clamp(glm::ceil((high + 1.0f) / 2.0f * count), glm::vec2(0), count));
    for (int row = first.y; row < end.y; ++row)
        for (int column = first.x; column < end.x; ++column)
            MixIn(tiles[static_cast<std::size_t>(row * columns + column)], thing);
}

// One part for each run of neighbouring rows that have changed, as wide as all their changes.
std::vector<Look::Part> Look::ChangesSince(const Look& before) const {
    if (before.frameSize != frameSize) return {{{0, 0}, frameSize}};
    std::vector<Part> parts;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const auto tile = static_cast<std::size_t>(row * columns + column);
            if (tiles[tile] == before.tiles[tile]) continue;
            if (parts.empty() || parts.back().high.y < row) parts.push_back({{column, row}, {0, 0}});
            Part& part = parts.back();
            part.low.x = std::min(part.low.x, column);
            part.high = {std::max(part.high.x, column + 1), row + 1};
        }
    const glm::ivec2 count(columns, rows);
    for (auto& [low, high] : parts) {  // a pixel between two tiles belongs to both
        low = low * frameSize / count;
        high = (high * frameSize + count - 1) / count;
    }
    return parts;
}
