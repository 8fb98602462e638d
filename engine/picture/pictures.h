#pragma once

#include "engine/picture/gpu.h"

// What panels and others ask of the drawing: pictures for the canvas, and how much of it the window shows. Only FindPicture
// needs a window.

// A part of a texture that shows one thing. Colours are multiplied by their alpha.
struct PicturePart {
    const Texture* texture = nullptr;  // null: there is no such picture
    glm::vec4 uv{0};                   // lower left, upper right
    glm::vec2 size{0};                 // only its proportions
    glm::vec4 within{0, 0, 1, 1};      // what of it is there, from its lower left; the rest is empty
    glm::vec2 low{0};                  // of a figure: its lower left, seen from the foot
};

// What Album::Find knows: "figures/toadstool", "figures/knight:attack", "shots/orb" ..., and whole boards:
// "boards/meadow". Good for this frame.
PicturePart FindPicture(const std::string& path);

// Loads the next of those that panels show: whole boards, and the pieces. Call it in every frame while the player waits
// anyway. Returns the share that has been loaded; where nothing is drawn, all. Nobody waits for one that must be made.
float PreparePictures();

void PreparePicture(const std::string& path);  // a single one, which will be seen in a moment

std::string PictureCacheFolder();  // where they wait for the next start of the game

// What the window shows of the canvas's plane, in canvas units: the whole canvas, and whatever is beside it.
glm::vec2 VisibleSize();
float VisibleScale();  // pixels for one of them; 1 where nothing is drawn

// Without it, slow machines draw faster: the world has half the pixels, and its figures no soft shadows.
void SetFineWorld(bool on);
