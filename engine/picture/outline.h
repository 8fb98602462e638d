#pragma once

#include <glm/vec2.hpp>

#include <cstdint>
#include <string_view>
#include <vector>

// A letter or an icon as a small picture of distances to its outline: 128 on it, more inside. Such a picture stays
// sharp at any size, and an outline or a bolder weight is only another limit.
struct DistanceField {
    static constexpr int reach = 9;  // pixels from the outline to the darkest and the brightest value

    glm::ivec2 size{0, 0};
    std::vector<std::uint8_t> distances = {};  // the top row first
};

// Curves that FreeType can fill.
struct Outline {
    std::vector<glm::vec2> points = {};
    std::vector<char> tags = {};   // 1: on the curve, 2: one that bends it
    std::vector<short> ends = {};  // the last point of each closed line
};
Outline ParseSvgPath(std::string_view path);  // y down

// The coverage of each pixel, in `finer` times the size that is wanted.
DistanceField MakeDistanceField(const std::vector<std::uint8_t>& coverage, glm::ivec2 size, int finer);
