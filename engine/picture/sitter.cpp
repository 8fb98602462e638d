#include "engine/picture/sitter.h"
#include "engine/picture/parallel.h"

#include <glm/common.hpp>
#include <glm/exponential.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <cmath>

namespace Workshop {

using glm::vec2;
using glm::vec3;
using glm::vec4;

static constexpr int mapCount = 160, mapSize = 80;

static glm::mat3 Turn(int heading) {
    return Placement{{}, {0, 360.0f * static_cast<float>(heading) / headings, 0}}.Rotation();
}

// Turned, and leaning back above its foot.
static vec3 PlaceOf(const Model& model, std::size_t vertex, const glm::mat3& turn) {
    const vec3 place = turn * model.mesh.vertices[vertex].position, foot(0, model.foot, 0);
    if (vertex < model.baseVertices) return place;
    return foot + LeanBack(place - foot) + 0.05f * vec3(0, sightline.y, -sightline.x);
}

View ViewOf(const Model& model, int heading) {
    constexpr float margin = 0.08f;
    const glm::mat3 turn = Turn(heading);
    View view{vec2(1e9f), vec2(-1e9f)};
    for (std::size_t i = 0; i < model.mesh.vertices.size(); ++i) {
        const vec3 place = PlaceOf(model, i, turn);
        const vec2 shown(place.x, glm::dot(vec2(place.y, place.z), sightline));
        view = {glm::min(view.low, shown), glm::max(view.high, shown)};
    }
    return {view.low - margin, view.high + margin};
}

// How much of the lamp's light comes from each map's way: it is as wide as a few of them.
static std::vector<float> LampShares(const glm::mat3& turn) {
    std::vector<float> shares(mapCount);
    float sum = 0;
    for (int i = 0; i < mapCount; ++i) {
        const float near = std::max(glm::dot(turn * SkyWay(i, mapCount), lampWay), 0.0f);
        sum += shares[static_cast<std::size_t>(i)] = std::pow(near, 60.0f);
    }
    for (float& share : shares) share = share < sum * 0.002f ? 0 : share / sum;
    return shares;
}

Sitter::Sitter(const Model& built) : model(built) {
    const std::vector<Vertex>& vertices = model.mesh.vertices;
    vec3 glowing(0);
    int glowingCount = 0;
    for (const Vertex& each : vertices) {
        reach = std::max(reach, glm::length(vec2(each.position.x, each.position.z)));
        height = std::max(height, each.position.y);
        if (each.finish != static_cast<float>(Finish::Glow)) continue;
        glowing += each.position;
        ++glowingCount;
    }
    if (glowingCount > 0) lantern = glowing / static_cast<float>(glowingCount);

    const ShadowMap::Scope scope{{0, height / 2, 0}, glm::length(vec2(reach, height / 2)) + 0.05f};
    maps.resize(mapCount);
    InParallel(mapCount, [&](int i) {
        maps[static_cast<std::size_t>(i)] = ShadowMap(SkyWay(i, mapCount), mapSize, scope, model.mesh);
    });

    seen.resize(vertices.size() * mapCount);
    exposures.resize(vertices.size());
    constexpr std::size_t block = 256;
    InParallel(static_cast<int>(vertices.size() / block) + 1, [&](int part) {
        const std::size_t first = static_cast<std::size_t>(part) * block;
        for (std::size_t i = first; i < std::min(first + block, vertices.size()); ++i) Expose(i);
    });
}

void Sitter::Expose(std::size_t vertex) {
    const auto& [position, normal, color, finish, grain, light] = model.mesh.vertices[vertex];
    Exposure& exposure = exposures[vertex];
    for (std::size_t i = 0; i < maps.size(); ++i) {
        const float facing = glm::dot(normal, maps[i].way), away = 1.1f * maps[i].Texel();
        if (facing <= 0) continue;
        const float share = facing * maps[i].Seen(position + normal * away * 0.8f, away * 0.6f);
        seen[vertex * mapCount + i] = share;
        exposure.open += share * (2.0f / mapCount);
        exposure.way += share * (2.0f / mapCount) * maps[i].way;
    }
}

Mesh Sitter::Turned(int heading) const {
    const glm::mat3 turn = Turn(heading);
    const std::vector<float> shares = LampShares(turn);
    std::vector<std::size_t> lampMaps;
    for (std::size_t i = 0; i < shares.size(); ++i)
        if (shares[i] > 0) lampMaps.push_back(i);
    const float pitch = std::atan2(sightline.y, sightline.x) - glm::radians(leanDegrees);
    const vec3 eye(0, std::sin(pitch), -std::cos(pitch)), floor = OpenFloor();

    Mesh turned = model.mesh;
    for (std::size_t i = 0; i < turned.vertices.size(); ++i) {
        Vertex& vertex = turned.vertices[i];
        const auto& [open, way] = exposures[i];
        float lamp = 0;
        for (const std::size_t map : lampMaps) lamp += shares[map] * seen[i * mapCount + map];
        const vec3 normal = turn * vertex.normal;
        const float corner = std::min(open * 1.5f + 0.25f, 1.0f);  // darker where little sky reaches
        vec3 light =
            SkyLight(turn * way, open) + lampColor * lamp +
            floor * corner *
                (vec3(0.3f, 0.28f, 0.24f) * (0.5f - 0.5f * normal.y) + 0.2f * std::max(glm::dot(normal, eye), 0.0f));
        if (vertex.finish == static_cast<float>(Finish::Face)) light = glm::mix(light, floor * 1.02f, 0.62f);
        if (lantern) {
            const vec3 to = *lantern - vertex.position;
            const float distance = glm::length(to) + 1e-4f;
            const float facing = std::max(glm::dot(vertex.normal, to) / distance * 0.75f + 0.25f, 0.0f);
            light += vec3(1, 0.66f, 0.3f) * (1.5f * facing / (1 + distance * distance * 7));
        }
        vertex.light = vec4(light, std::min(lamp / std::max(glm::dot(normal, lampWay), 0.25f), 1.0f));
        vertex.normal = normal;
        vertex.position = PlaceOf(model, i, turn);
    }
    return turned;
}

// So that the steps of the shadow maps do not show.
static void Blur(std::vector<vec3>& texels, int width) {
    const std::vector<vec3> before = texels;
    const auto at = [&](int x, int y) {
        return before[static_cast<std::size_t>(std::clamp(y, 0, width - 1) * width + std::clamp(x, 0, width - 1))];
    };
    constexpr float weights[] = {1, 2, 3, 2, 1};
    for (int i = 0; i < width * width; ++i) {
        vec3 sum(0);
        for (int dy = -2; dy <= 2; ++dy)
            for (int dx = -2; dx <= 2; ++dx)
                sum += at(i % width + dx, i / width + dy) * weights[dx + 2] * weights[dy + 2];
        texels[static_cast<std::size_t>(i)] = sum / 81.0f;
    }
}

// Only the part where there is a shadow, since every pixel of it costs time in every frame.
static Pixels CutOut(const std::vector<vec3>& texels, int width, float radius, View& view) {
    glm::ivec2 low(width), high(0);
    const auto toByte = [](float light) {
        return static_cast<std::uint8_t>(255 * std::pow(std::clamp(light * 1.005f, 0.16f, 1.0f), 1 / 2.2f) + 0.5f);
    };
    for (int i = 0; i < width * width; ++i) {
        if (toByte(texels[static_cast<std::size_t>(i)].g) > 251) continue;
        low = glm::min(low, glm::ivec2(i % width, i / width));
        high = glm::max(high, glm::ivec2(i % width, i / width) + 1);
    }
    low = glm::max(low - 1, 0);
    high = glm::max(glm::min(high + 1, width), low + 1);
    Pixels pixels{high - low};
    for (int y = high.y - 1; y >= low.y; --y)
        for (int x = low.x; x < high.x; ++x) {
            const vec3 light = texels[static_cast<std::size_t>(y * width + x)];
            pixels.bytes.insert(pixels.bytes.end(), {toByte(light.r), toByte(light.g), toByte(light.b), 255});
        }
    const vec2 unit(2 * radius / static_cast<float>(width), 2 * radius / static_cast<float>(width) * sightline.y);
    view = {(vec2(low) - static_cast<float>(width) / 2) * unit, (vec2(high) - static_cast<float>(width) / 2) * unit};
    return pixels;
}

Pixels Sitter::Shadow(int heading, View& view) const {
    const glm::mat3 turn = Turn(heading), back = glm::transpose(turn);
    const std::vector<float> shares = LampShares(turn);
    struct Source {
        const ShadowMap* map;
        vec3 light;
    };
    std::vector<Source> sources;
    vec3 all(0);
    for (int i = 0; i < mapCount; ++i) {
        const vec3 way = SkyWay(i, mapCount);
        vec3 light = lampColor * shares[static_cast<std::size_t>(i)];
        if (i % 3 == 0) light += SkyLight(turn * way, 1) * (6.0f / mapCount);  // a third of the sky is enough here
        if (light.r <= 0) continue;
        sources.push_back({&maps[static_cast<std::size_t>(i)], light * way.y});
        all += light * way.y;
    }

    const float radius = reach + height * 1.15f + 0.4f;
    const int width = std::min(static_cast<int>(radius * 2 * photoScale * 0.16f) + 1, 84);
    std::vector<vec3> texels(static_cast<std::size_t>(width * width));
    const auto place = [&](int step) {
        return ((static_cast<float>(step) + 0.5f) / static_cast<float>(width) * 2 - 1) * radius;
    };
    InParallel(width, [&](int row) {
        for (int column = 0; column < width; ++column) {
            const vec3 point = back * vec3(place(column), 0.01f, place(row));
            vec3 light(0);
            for (const Source& each : sources) light += each.light * each.map->Seen(point, 0.02f);
            const float edge = std::max(std::abs(place(column)), std::abs(place(row))) / radius;
            texels[static_cast<std::size_t>(row * width + column)] =
                glm::mix(light / all, vec3(1), glm::smoothstep(0.82f, 0.98f, edge));
        }
    });
    Blur(texels, width);
    return CutOut(texels, width, radius, view);
}

}
