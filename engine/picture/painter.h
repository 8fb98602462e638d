#pragma once

#include "engine/picture/album.h"
#include "engine/picture/color.h"
#include "engine/picture/look.h"
#include "engine/scene/transform.h"

class Camera;

namespace Workshop {

// Gathers what a frame shows of the world, and draws it: first what lies on the ground, then shadows, then light on
// the ground, then everything that stands, far to near. Places are pixels from the world's origin.
class Painter {
public:
    enum class Layer { Prints, StillShadows, Still, Ground, Shadows, Lights, Standing };  // the first three never move

    struct Quad {
        glm::vec2 lowerLeft, lowerRight, upperLeft, upperRight;
        glm::vec4 uv;
        glm::vec4 color, upperColor;  // multiply the picture; with an alpha of 0 they add to what is there
        glm::vec4 flash{0};           // covers it by its alpha
        glm::vec4 glaze{0};           // covers it by its alpha, too, but light and shade of the picture stay
    };

    // A picture as it is seen from its foot, stretched, then turned about it.
    static Quad MakeQuad(const Album::Print& print, glm::vec2 foot, glm::vec2 scale, float degrees = 0);

    explicit Painter(Album& album) : album(album) {}

    void Begin(const Camera& camera, float pixelsPerUnit);
    void Add(Layer layer, const Quad& quad, float depth = 0, int order = 0);  // depth: the world's z
    void DrawStill(glm::ivec2 size, glm::vec2 middle);  // prints and still shadows, on whatever is in use
    void Draw(glm::ivec2 frameSize);                    // the rest
    std::uint64_t StillLook() const;                    // changes with what DrawStill draws
    void TryAll(const Target& frame);                   // a program is translated when it first draws, which takes long
    void AddTo(Look& look, glm::ivec2 frameSize) const;  // all that was gathered

    glm::vec2 Place(Vec3 world) const;

    Album& album;
    float pixelsPerUnit = 1;
    glm::vec2 middle{0, 0};  // the place that the camera sees there, in whole pixels
    bool hasShadows = true;

private:
    static Program MakeProgram(const std::string& lastSteps);

    struct Entry {
        float depth;
        int order;
        std::uint32_t quad;
    };
    struct Batch {
        std::vector<Quad> quads;
        std::vector<Entry> entries;
    };
    void Draw(Layer first, Layer last, glm::ivec2 size, glm::vec2 middle);

    Batch layers[7];
    std::vector<Quad> sorted;
    Program pictures = MakeProgram(R"(
        vec3 paint = mix(texel.rgb, glaze.rgb * (0.15 * texel.a + dot(texel.rgb, vec3(0.4, 0.5, 0.1))), glaze.a) * tint.rgb;
        result = vec4(mix(paint, flash.rgb * texel.a * tint.a, flash.a), texel.a * tint.a);)");
    Program shadows = MakeProgram("result = vec4(mix(vec3(1.0), texel.rgb, tint.a), 1.0);");
    Rectangles rectangles{7};
};

}
