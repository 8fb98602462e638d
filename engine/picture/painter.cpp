#include "engine/picture/painter.h"
#include "engine/picture/picture.h"
#include "engine/picture/picture_cache.h"
#include "engine/picture/surface.h"

#include <glm/common.hpp>

#include <algorithm>

namespace Workshop {

Painter::Quad Painter::MakeQuad(const Album::Print& print, glm::vec2 foot, glm::vec2 scale, float degrees) {
    const float angle = glm::radians(degrees);
    const glm::vec2 right(std::cos(angle), -std::sin(angle)), up(-right.y, right.x);
    const glm::vec2 low = print.view.low * scale, high = print.view.high * scale;
    const auto corner = [&](float x, float y) { return foot + right * x + up * y; };
    return {corner(low.x, low.y), corner(high.x, low.y), corner(low.x, high.y), corner(high.x, high.y), print.uv,
            glm::vec4(1),         glm::vec4(1)};
}

Program Painter::MakeProgram(const std::string& lastSteps) {
    return {R"(
layout(location = 0) in vec4 lower;
layout(location = 1) in vec4 upper;
layout(location = 2) in vec4 uv;
layout(location = 3) in vec4 lowerTint;
layout(location = 4) in vec4 upperTint;
layout(location = 5) in vec4 covering;
layout(location = 6) in vec4 coat;
uniform vec2 halfFrame, middle;
out vec2 at;
out vec4 tint;
flat out vec4 flash, glaze;
void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    at = mix(uv.xy, uv.zw, corner);
    tint = corner.y > 0.5 ? upperTint : lowerTint;
    flash = covering;
    glaze = coat;
    vec4 row = corner.y > 0.5 ? upper : lower;
    gl_Position = vec4(((corner.x > 0.5 ? row.zw : row.xy) - middle) / halfFrame, 0.0, 1.0);
})",
            std::string(R"(
in vec2 at;
in vec4 tint;
flat in vec4 flash, glaze;
uniform sampler2D album;
out vec4 result;
void main() {
    vec4 texel = texture(album, at);
)") + lastSteps +
                "\n}"};
}

void Painter::Begin(const Camera& camera, float newPixelsPerUnit) {
    pixelsPerUnit = newPixelsPerUnit;
    middle = glm::round(Place(camera.transform.Position()));
    for (Batch& layer : layers) {
        layer.quads.clear();
        layer.entries.clear();
    }
}

glm::vec2 Painter::Place(Vec3 world) const {
    return glm::vec2(world.x, world.y * sightline.x + world.z * sightline.y) * pixelsPerUnit;
}

void Painter::Add(Layer layer, const Quad& quad, float depth, int order) {
    if ((layer == Layer::Shadows || layer == Layer::StillShadows) && !hasShadows) return;
    Batch& batch = layers[static_cast<int>(layer)];
    batch.entries.push_back({depth, order, static_cast<std::uint32_t>(batch.quads.size())});
    batch.quads.push_back(quad);
}

void Painter::AddTo(Look& look, glm::ivec2 frameSize) const {
    const glm::vec2 half = glm::vec2(frameSize) / 2.0f;
    for (std::uint64_t layer = 0; layer < std::size(layers); ++layer)
        for (const Entry& entry : layers[layer].entries) {
            const Quad& quad = layers[layer].quads[entry.quad];
            const glm::vec2 corners[] = {quad.lowerLeft, quad.lowerRight, quad.upperLeft, quad.upperRight};
            glm::vec2 low = corners[0], high = low;
            for (const glm::vec2 corner : corners) low = glm::min(low, corner), high = glm::max(high, corner);
            const std::uint64_t place = HashBytes(&entry, offsetof(Entry, quad)) + HashBytes(&middle, sizeof middle);
            look.Add((low - middle) / half, (high - middle) / half, HashBytes(&quad, sizeof quad) + 8 * place + layer);
        }
}

std::uint64_t Painter::StillLook() const {
    std::uint64_t look = 1;
    for (const Layer layer : {Layer::Prints, Layer::StillShadows, Layer::Still})
        look = look * 3 + Hash(layers[static_cast<int>(layer)].quads);
    return look;
}

void Painter::DrawStill(glm::ivec2 size, glm::vec2 where) { Draw(Layer::Prints, Layer::Still, size, where); }

void Painter::Draw(glm::ivec2 frameSize) { Draw(Layer::Ground, Layer::Standing, frameSize, middle); }

void Painter::TryAll(const Target& frame) {
    for (Batch& layer : layers) layer.quads.resize(1), layer.entries.resize(1);  // without any size
    const Framebuffer photograph({1, 1});
    photograph.Use();
    DrawStill(photograph.size, middle);
    frame.Use();
    Draw(frame.size);
}

void Painter::Draw(Layer first, Layer last, glm::ivec2 size, glm::vec2 where) {
    static constexpr Blend blends[] = {Blend::Over,     Blend::Multiply, Blend::Over, Blend::Over,  // by Layer
                                       Blend::Multiply, Blend::Lamp,     Blend::Over};
    album.texture.Bind();
    for (int i = static_cast<int>(first); i <= static_cast<int>(last); ++i) {
        Batch& layer = layers[i];
        std::stable_sort(layer.entries.begin(), layer.entries.end(), [](const Entry& a, const Entry& b) {
            return a.depth != b.depth ? a.depth > b.depth : a.order < b.order;
        });
        sorted.clear();
        for (const Entry& entry : layer.entries) sorted.push_back(layer.quads[entry.quad]);
        const Program& program = blends[i] == Blend::Multiply ? shadows : pictures;
        program.Use();
        program.Set("halfFrame", glm::vec2(size) / 2.0f);
        program.Set("middle", where);
        SetBlend(blends[i]);
        rectangles.Draw(sorted);
    }
}

}
