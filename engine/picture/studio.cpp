#include "engine/picture/studio.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <cmath>

namespace Workshop {

using glm::vec2;
using glm::vec4;

static constexpr int largest = 1024;  // pixels of a photograph

Program Studio::MakePrintProgram() {
    return {R"(
layout(location = 0) in vec4 rectangle;
out vec2 at;
void main() {
    at = mix(rectangle.xy, rectangle.zw, vec2(gl_VertexID & 1, gl_VertexID >> 1));
    gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
})",
            R"(
in vec2 at;
out vec4 result;
uniform sampler2D photo;
uniform vec2 pixel;
uniform float outline;  // its width in pixels of the photo
void main() {
    vec4 color = texture(photo, at);
    float near = color.a;
    if (outline > 0.0) {
        for (int i = 0; i < 16; ++i) {
            float angle = float(i) * 0.3926991;
            near = max(near, texture(photo, at + vec2(cos(angle), sin(angle)) * pixel * outline).a);
        }
    }
    result = vec4(color.rgb + vec3(0.13, 0.07, 0.08) * (near - color.a), near);
})"};
}

Negative::Negative(const Sitter& sitter, int heading)
    : mesh(sitter.Turned(heading)),
      view(ViewOf(sitter.model, heading)),
      hasOutline(sitter.model.hasOutline),
      shadow(sitter.Shadow(heading, shadowView)) {}

Photo Studio::Print(const Negative& negative) {
    View view = negative.view;
    const glm::ivec2 size = glm::min(glm::ivec2((view.high - view.low) * photoScale) + 1, largest);
    view.high = view.low + vec2(size) / photoScale;

    const float pitch = std::atan2(sightline.y, sightline.x) - glm::radians(leanDegrees);
    const Framebuffer large(size * 2, true);
    large.Clear(vec4(0));
    DrawSurface(surface, negative.mesh, view, {0, std::sin(pitch), -std::cos(pitch)});

    const Framebuffer small(size);
    small.Use();
    print.Use();
    print.Set("pixel", 1.0f / vec2(size * 2));
    print.Set("outline", negative.hasOutline ? 3.6f : 0.0f);
    large.picture.Bind();
    paper.Draw(std::vector{vec4(0, 0, 1, 1)});
    return {small.Read(), negative.shadow, view, negative.shadowView};
}

}
