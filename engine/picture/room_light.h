#pragma once

#include "engine/picture/mesh.h"

namespace Workshop {

// The light that falls on the surfaces of a room, and on its ground.
struct RoomLight {
    struct Area {  // of the ground: x and z
        glm::vec2 low, high;
    };
    RoomLight(Mesh& solid, const Area& board);  // lights the vertices, too

    Area area;  // a little more than the board
    glm::ivec2 size;
    std::vector<glm::vec4> ground;  // row by row, the nearest first
};

}
