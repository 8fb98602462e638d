#pragma once

#include "engine/picture/gpu.h"

// A part of a texture that shows one thing. Colours are multiplied by their alpha.
struct PicturePart {
    const Texture* texture = nullptr;  // null: there is no such picture
    glm::vec4 uv{0};                   // lower left, upper right
    glm::vec2 size{0};                 // only its proportions
};

// What Album::Find knows: "figures/toadstool", "figures/knight:attack", "shots/orb" ... Good for this frame.
PicturePart FindPicture(const std::string& path);

// In canvas units, as large as it appears on the board. Needs no window.
glm::vec2 PictureSize(const std::string& path);
