#pragma once

#include "engine/picture/gpu.h"

// A part of a texture that shows one thing. Colours are multiplied by their alpha.
struct PicturePart {
    const Texture* texture = nullptr;  // null: there is no such picture
    glm::vec4 uv{0};                   // lower left, upper right
    glm::vec2 size{0};                 // in canvas units, as large as it appears on the board
};

// What Album::Find knows: "figures/toadstool", "figures/knight:attack", "shots/orb" ... Good for this frame.
PicturePart FindPicture(const std::string& path);
