#include "engine/picture/light.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

namespace Workshop {

using glm::vec3;

vec3 SkyLight(vec3 sumOfWays, float number) {
    const vec3 left(0.4f, 0.336f, 0.272f), right(0.311f, 0.336f, 0.42f);
    return glm::mix(right, left, 0.5f) * number - (left - right) * (0.45f * sumOfWays.x + 0.25f * sumOfWays.z);
}

vec3 SkyWay(int index, int count) {
    const float height = 1 - (static_cast<float>(index) + 0.5f) / static_cast<float>(count);
    const float out = std::sqrt(1 - height * height), angle = static_cast<float>(index) * 2.39996323f;
    return {out * std::cos(angle), height, out * std::sin(angle)};
}

const vec3& OpenFloor() {
    static const vec3 sum = [] {
        constexpr int count = 256;
        vec3 light = lampColor * lampWay.y;
        for (int i = 0; i < count; ++i) light += SkyLight(SkyWay(i, count), 1) * SkyWay(i, count).y * (2.0f / count);
        return light;
    }();
    return sum;
}

float Exposure() { return 1 / glm::dot(OpenFloor(), vec3(0.3f, 0.55f, 0.15f)); }

ShadowMap::ShadowMap(vec3 way, int size, const Scope& scope, const Mesh& mesh)
    : way(way),
      size(size),
      scope(scope),
      right(glm::normalize(glm::cross(std::abs(way.y) > 0.9f ? vec3(0, 0, 1) : vec3(0, 1, 0), way))),
      up(glm::cross(way, right)),
      heights(static_cast<std::size_t>(size * size), -1e9f) {
    for (std::size_t i = 0; i + 2 < mesh.corners.size(); i += 3) {
        const auto corner = [&](std::size_t k) { return Project(mesh.vertices[mesh.corners[i + k]].position); };
        Fill({corner(0), corner(1), corner(2)});
    }
}

vec3 ShadowMap::Project(vec3 point) const {
    const vec3 seen = point - scope.center;
    return {(glm::dot(seen, right) + scope.radius) / Texel(), (glm::dot(seen, up) + scope.radius) / Texel(),
            glm::dot(seen, way)};
}

void ShadowMap::Fill(const vec3 (&corners)[3]) {
    const auto& [a, b, c] = corners;
    const float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (std::abs(area) < 1e-9f) return;
    const vec3 least = glm::min(a, glm::min(b, c)), most = glm::max(a, glm::max(b, c));
    const auto first = [](float from) { return std::max(0, static_cast<int>(std::ceil(from - 0.5f))); };
    const auto last = [&](float to) { return std::min(size - 1, static_cast<int>(std::floor(to - 0.5f))); };
    for (int y = first(least.y); y <= last(most.y); ++y)
        for (int x = first(least.x); x <= last(most.x); ++x) {
            const float dx = static_cast<float>(x) + 0.5f - a.x, dy = static_cast<float>(y) + 0.5f - a.y;
            const float toB = (dx * (c.y - a.y) - (c.x - a.x) * dy) / area;
            const float toC = ((b.x - a.x) * dy - dx * (b.y - a.y)) / area;
            if (toB < 0 || toC < 0 || toB + toC > 1) continue;
            float& height = heights[static_cast<std::size_t>(y * size + x)];
            height = std::max(height, a.z + toB * (b.z - a.z) + toC * (c.z - a.z));
        }
}

float ShadowMap::Seen(vec3 point, float tolerance) const {
    const vec3 at = Project(point) - vec3(0.5f, 0.5f, -tolerance);
    const int x = static_cast<int>(std::floor(at.x)), y = static_cast<int>(std::floor(at.y));
    const auto isFree = [&](int column, int row) {
        if (column < 0 || row < 0 || column >= size || row >= size) return 1.0f;
        return heights[static_cast<std::size_t>(row * size + column)] <= at.z ? 1.0f : 0.0f;
    };
    const float u = at.x - static_cast<float>(x), v = at.y - static_cast<float>(y);
    return glm::mix(glm::mix(isFree(x, y), isFree(x + 1, y), u), glm::mix(isFree(x, y + 1), isFree(x + 1, y + 1), u),
                    v);
}

}
