#pragma once

#include "engine/picture/gpu.h"

// A part of a texture that shows one thing. Colours are multiplied by their alpha.
struct PicturePart {
    const Texture* texture = nullptr;  // null: there is no such picture
    glm::vec4 uv{0};                   // lower left, upper right
    glm::vec2 size{0};                 // in canvas units, as large as it appears on the board
};

// Finds a flat picture: "figures/toadstool" or "figures/knight:attack" as they face the viewer, and those that
// assets/pictures describes. What it returns is good for this frame.
PicturePart FindPicture(const std::string& path);
