#pragma once

#include "engine/picture/gpu.h"
#include "engine/picture/light.h"
#include "engine/picture/recipe.h"
#include "engine/picture/surface.h"

#include <optional>

namespace Workshop {

// Figures are photographed once for each of these, and then drawn as pictures.
constexpr int headings = 32;
constexpr float photoScale = 61;  // pixels a unit: twice as many as the canvas has

// What a photograph of it shows: the figure as it stands on the board, with a margin for its outline.
View ViewOf(const Model& model, int heading);

// A figure that sits for its photographs. To measure its light takes longer than a photograph.
class Sitter {
public:
    explicit Sitter(const Model& model);

    Mesh Turned(int heading) const;  // lit, and leaning back
    Pixels Shadow(int heading, View& view) const;

    const Model model;

private:
    void Expose(std::size_t vertex);

    float reach = 0, height = 0;       // from its foot
    std::optional<glm::vec3> lantern;  // shines on the figure
    std::vector<ShadowMap> maps;       // from all sides
    std::vector<float> seen;           // the share of each map, by vertex
    // The sum of what the maps see of a vertex, and of the ways from which they see it.
    struct Exposure {
        float open = 0;
        glm::vec3 way{0};
    };
    std::vector<Exposure> exposures;  // by vertex
};

}
