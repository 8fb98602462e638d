#include "engine/picture/surface.h"
#include "engine/picture/light.h"

#include <glm/common.hpp>
#include <glm/trigonometric.hpp>

#include <cmath>

namespace Workshop {

static const char* const vertexCode = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec3 paint;
layout(location = 3) in float finish;
layout(location = 4) in vec3 grain;
layout(location = 5) in vec4 light;
uniform vec4 window;  // center, half size
uniform vec2 sightline;
out vec3 place, way, color, wood;
out vec4 lit;
flat out float kind;
void main() {
    place = position;
    way = normal;
    color = paint;
    wood = grain;
    lit = light;
    kind = finish;
    vec2 shown = vec2(position.x, position.y * sightline.x + position.z * sightline.y);
    float depth = position.z * sightline.x - position.y * sightline.y;
    gl_Position = vec4((shown - window.xy) / window.zw, clamp(depth / 100.0, -1.0, 1.0), 1.0);
})";

static const char* const shadeCode = R"(
in vec3 place, way, color, wood;
in vec4 lit;
flat in float kind;
out vec4 result;
uniform vec3 lampWay, lampColor, eye;
uniform float exposure;

const float gloss = 1.0, metal = 2.0, oiledWood = 3.0, glow = 4.0, face = 5.0, boardFloor = 6.0, table = 7.0;

float Chance(vec3 p) {
    p = fract(p * 0.3183099 + 0.1) * 17.0;
    return fract(p.x * p.y * p.z * (p.x + p.y + p.z));
}

float Noise(vec3 at) {
    vec3 i = floor(at), f = fract(at);
    f = f * f * (3.0 - 2.0 * f);
    vec4 low = vec4(Chance(i), Chance(i + vec3(1, 0, 0)), Chance(i + vec3(0, 1, 0)), Chance(i + vec3(1, 1, 0)));
    vec4 high = vec4(Chance(i + vec3(0, 0, 1)), Chance(i + vec3(1, 0, 1)), Chance(i + vec3(0, 1, 1)), Chance(i + vec3(1)));
    vec4 both = mix(low, high, f.z);
    vec2 row = mix(both.xz, both.yw, f.x);
    return mix(row.x, row.y, f.y);
}

float Rings(vec3 at) {  // of a tree, cut along its grain
    float wave = Noise(vec3(at.x * 0.45, at.yz * 3.2));
    float ring = fract((wave * 1.6 + Noise(vec3(at.x * 0.12, at.yz * 0.7)) * 3.0) * 2.2);
    float dark = smoothstep(0.0, 0.25, ring) * smoothstep(1.0, 0.55, ring);
    return mix(0.88, 1.06, dark) * mix(0.95, 1.04, Noise(vec3(at.x * 2.0, at.yz * 22.0)));
}

vec3 Shade(vec3 normal, vec3 paint, float finish, vec3 grain, vec3 light, float lampSeen) {
    if (finish == glow) return paint * 1.7;
    float shine = finish == gloss || finish == face || finish == metal ? 1.0 : 0.0;
    float isMetal = finish == metal ? 1.0 : 0.0;
    if (finish == oiledWood) {
        paint *= Rings(grain);
        shine = 0.35;
    }
    float mirror = mix(0.04, 0.5, isMetal);
    float edge = mirror + (1.0 - mirror) * pow(1.0 - clamp(dot(normal, eye), 0.0, 1.0), 5.0);
    float spot = pow(max(dot(normal, normalize(lampWay + eye)), 0.0), mix(70.0, 26.0, isMetal));
    vec3 room = mix(vec3(0.55, 0.42, 0.32), vec3(0.95, 0.95, 1.05), smoothstep(-0.3, 0.7, reflect(-eye, normal).y));
    vec3 reflected = lampColor * lampSeen * spot * mix(0.55, 1.2, isMetal) + room * edge * 0.55 * (0.35 + 0.65 * lampSeen);
    return paint * light * (1.0 - 0.5 * isMetal) + shine * mix(vec3(1.0), paint * 1.9, isMetal) * reflected;
}

vec4 Develop(vec3 light) {
    light *= exposure;
    float brightest = max(light.r, max(light.g, light.b));
    light = mix(light, 1.0 - exp(-light * 1.15), smoothstep(0.6, 1.7, brightest));
    return vec4(pow(clamp(light, 0.0, 1.0), vec3(1.0 / 2.2)), 1.0);
}
)";

static const char* const figureCode = R"(
void main() { result = Develop(Shade(normalize(way), color, kind, wood, lit.rgb, lit.a)); }
)";

Program MakeSurfaceProgram(const std::string& mainFunction) {
    return {vertexCode, shadeCode + (mainFunction.empty() ? figureCode : mainFunction)};
}

glm::vec3 LeanBack(glm::vec3 fromFoot) {
    const float angle = glm::radians(leanDegrees), cosine = std::cos(angle), sine = std::sin(angle);
    const float much = glm::clamp(fromFoot.y * 2.2f, 0.0f, 1.0f);  // the foot itself stays flat
    return {fromFoot.x, fromFoot.y * cosine - fromFoot.z * sine * much,
            fromFoot.z * glm::mix(1.0f, cosine, much) + fromFoot.y * sine};
}

void DrawSurface(const Program& program, const Mesh& mesh, const View& view, glm::vec3 eye) {
    program.Use();
    program.Set("window", glm::vec4((view.low + view.high) / 2.0f, (view.high - view.low) / 2.0f));
    program.Set("sightline", sightline);
    program.Set("eye", eye);
    program.Set("lampWay", lampWay);
    program.Set("lampColor", lampColor);
    program.Set("exposure", Exposure());
    SetBlend(Blend::None);
    Triangles({3, 3, 3, 1, 3, 4}, mesh.vertices, mesh.corners).Draw();
}

}
