#pragma once

#include "engine/picture/color.h"
#include "engine/picture/gpu.h"

namespace Workshop {

// A flat picture as a file below assets/pictures describes it: shapes on a square, the last one on top.
struct FlatShape {
    enum class Kind { Disc, Box, Star };

    Kind kind = Kind::Disc;
    glm::vec2 at{0, 0}, size{1, 1};  // shares of the picture, from its centre
    float turn = 0;                  // degrees, clockwise
    Color color;
    float soft = 0;     // how much of it fades towards its edge: 0 to 1
    float hole = 0;     // share of its size
    float fade = 0;     // 1: vanishes towards its lower end
    int points = 5;     // of a star
    float depth = 0.5;  // between its points
    int gaps = 0;       // cut out all round
    float gap = 20;     // width of each of them, in degrees
};
struct FlatPicture {
    int pixels = 64;  // its width and height
    std::vector<FlatShape> shapes;
};

// "particles/dot", or "icons/heart"; throws when there is none. Large ones take up to a tenth of a second, unless the cache
// has them.
Pixels DrawFlat(const std::string& path);

}
