#pragma once

#include "engine/picture/color.h"

#include <glm/mat3x3.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <cstdint>
#include <string>
#include <vector>

namespace Workshop {

// What photographs are taken of: painted shapes, in world units, their front towards the viewer (-z).

enum class Finish { Matte, Gloss, Metal, Wood, Glow, Face, Floor, Table };  // as engine/picture/surface.cpp knows them

struct Paint {
    glm::vec3 color{1, 0, 1};  // linear
    Finish finish = Finish::Matte;
};
glm::vec3 ToLinear(Color color);

struct Vertex {
    glm::vec3 position, normal, color;
    float finish;
    glm::vec3 grain;     // where it lies in its piece of wood
    glm::vec4 light{0};  // what it gets, and how much of the lamp it sees
};

struct Placement {
    glm::vec3 at{0};
    glm::vec3 turn{0};  // degrees: about y, then x, then z

    glm::mat3 Rotation() const;
};

struct Mesh {
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> corners;  // three a triangle

    void Add(const Mesh& other);

    // A point of a profile; `paint` is that of the surface from here to the next one.
    struct ProfilePoint {
        glm::vec2 at;  // radius, height
        Paint paint;
        bool sharp = false;
    };
    struct Look {
        Placement place;
        glm::vec3 scale{1};
        glm::vec3 grain{0};  // another one for each piece
        int segments = 24;
    };
    void AddSpun(const std::vector<ProfilePoint>& profile, const Look& look);              // turned on a lathe
    void AddBall(const Paint& paint, glm::vec3 radii, const Look& look, float cap = 180);  // degrees from its top
    void AddBox(const Paint& paint, glm::vec3 size, float bevel, const Look& look);
    void AddRing(const Paint& paint, float radius, float thickness, float arc, const Look& look);

private:
    template <class Make>
    void AddGrid(int rows, int columns, const Look& look, const Make& make);
};

}
