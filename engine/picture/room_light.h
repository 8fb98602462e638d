#pragma once

#include "engine/picture/light.h"

namespace Workshop {

// The light that falls on the surfaces of a room, and on its ground. It comes from many sides, and to work out each of them
// takes some milliseconds; the cache keeps the sum.
class RoomLight {
public:
    struct Area {  // of the ground: x and z
        glm::vec2 low, high;
    };
    RoomLight(const Mesh& solid, const Area& board);

    // Adds what comes from this many more sides, on as many cores. False: there was nothing left to do.
    bool Add(int sides);

    void Shine(Mesh& solid) const;        // lights its vertices
    const std::uint64_t* Ground() const;  // row by row, the nearest first: for a Texture::Kind::Light

    Area area;  // a little more than the board
    glm::ivec2 size;

private:
    struct Spot {
        glm::vec3 position, normal;
    };
    void Keep();

    const Mesh& solid;
    ShadowMap::Scope scope;
    std::vector<Spot> spots;      // the vertices, then the ground
    std::vector<glm::vec4> sums;  // of those sides that are done
    std::size_t done = 0;
    std::string name;                  // in the cache
    std::vector<std::uint64_t> light;  // that of each spot, when all are done: four half floats
};

}
