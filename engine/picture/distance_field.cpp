#include "engine/picture/outline.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

using glm::ivec2;
using glm::vec2;

constexpr float reach = DistanceField::reach;

namespace {
// The coverage of a shape, whose borders are empty.
struct Drawn {
    const std::vector<std::uint8_t>& coverage;
    ivec2 size;

    int At(ivec2 place) const { return coverage[place.y * size.x + place.x]; }
    bool IsOnOutline(ivec2 place) const {
        const int here = At(place);
        const auto isEmpty = [&](int x, int y) { return At(place + ivec2(x, y)) == 0; };
        return here == 255 ? isEmpty(-1, 0) || isEmpty(1, 0) || isEmpty(0, -1) || isEmpty(0, 1) : here > 0;
    }
    vec2 OutlineIn(ivec2 place) const {  // where it runs through this pixel: the less is covered, the farther inside
        const auto change = [&](ivec2 way) { return float(At(place + way) - At(place - way)); };
        const vec2 inwards(change({1, 0}), change({0, 1}));
        const float length = glm::length(inwards);
        return vec2(place) + 0.5f + (length > 0 ? inwards / length * (0.5f - At(place) / 255.0f) : vec2(0));
    }
};
}

// Tells all pixels around a point of the outline how near it is.
static void Spread(std::vector<float>& squares, ivec2 size, vec2 point) {
    const ivec2 low = glm::max(ivec2(point - reach), 0), high = glm::min(ivec2(point + reach), size - 1);
    for (int y = low.y; y <= high.y; ++y) {
        const float down = y + 0.5f - point.y;
        float* row = &squares[y * size.x];
        for (int x = low.x; x <= high.x; ++x) {
            const float right = x + 0.5f - point.x, square = right * right + down * down;
            row[x] = square < row[x] ? square : row[x];
        }
    }
}

DistanceField MakeDistanceField(const std::vector<std::uint8_t>& coverage, ivec2 size, int finer) {
    const Drawn drawn{coverage, size};
    DistanceField field{size / finer};
    static thread_local std::vector<float> squares;  // of the distances; memory that is new each time costs more
    squares.assign(field.size.x * field.size.y, reach * reach);
    for (int y = 1; y + 1 < size.y; ++y)
        for (int x = 1; x + 1 < size.x; ++x)
            if (drawn.IsOnOutline({x, y})) Spread(squares, field.size, drawn.OutlineIn({x, y}) / float(finer));

    field.distances.reserve(squares.size());
    for (int i = 0; i < int(squares.size()); ++i) {
        const ivec2 middle = ivec2(i % field.size.x, i / field.size.x) * finer + finer / 2;
        const float inside = std::sqrt(squares[i]) * (drawn.At(middle) < 128 ? -1 : 1);
        field.distances.push_back(std::clamp(128 + inside * 127 / reach, 0.0f, 255.0f));
    }
    return field;
}
