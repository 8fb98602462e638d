#pragma once

#include "engine/picture/gpu.h"
#include "engine/picture/mesh.h"

namespace Workshop {

// Draws painted shapes as photographs show them.

// The camera and all photographs look down at 58.7 degrees: a world point appears at (x, y * sightline.x + z * sightline.y).
inline const glm::vec2 sightline{0.51952f, 0.85446f};  // cosine and sine

// Figures lean back above their foot, so that hats do not hide their faces.
constexpr float leanDegrees = 22;
glm::vec3 LeanBack(glm::vec3 fromFoot);

// Rooms have a main function of their own, which may call Shade and Develop.
Program MakeSurfaceProgram(const std::string& mainFunction = "");

struct View {  // what a photograph shows, in units
    glm::vec2 low, high;
};
void DrawSurface(const Program& program, const Mesh& mesh, const View& view, glm::vec3 eye);

}
