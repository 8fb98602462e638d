#include "engine/picture/room_light.h"
#include "engine/base/services.h"
#include "engine/picture/light.h"
#include "engine/picture/parallel.h"
#include "engine/picture/picture_cache.h"

#include <fmt/format.h>
#include <glm/geometric.hpp>

#include <cmath>

namespace Workshop {

using glm::vec2;
using glm::vec3;
using glm::vec4;

namespace {
struct Source {
    vec3 way, light;
    float lamp;  // its share of the lamp
};
struct Spot {
    vec3 position, normal;
};
}

// The lamp is a disc, so that its shadows have soft edges.
static std::vector<Source> Sources() {
    constexpr int lampParts = 40, skyParts = 56;
    constexpr float lampRadius = 0.2f;
    std::vector<Source> sources;
    const vec3 right = glm::normalize(glm::cross(lampWay, vec3(0, 0, 1))), up = glm::cross(lampWay, right);
    for (int i = 0; i < lampParts; ++i) {
        const float out = std::sqrt((static_cast<float>(i) + 0.5f) / lampParts) * lampRadius;
        const float angle = static_cast<float>(i) * 2.39996f;
        const vec3 way = lampWay + out * (right * std::cos(angle) + up * std::sin(angle));
        sources.push_back({glm::normalize(way), lampColor / float{lampParts}, 1.0f / lampParts});
    }
    for (int i = 0; i < skyParts; ++i) {
        const vec3 way = SkyWay(i, skyParts);
        sources.push_back({way, SkyLight(way, 1) * (2.0f / skyParts), 0});
    }
    return sources;
}

static std::vector<vec4> Light(const std::vector<Spot>& spots, const Mesh& solid, const ShadowMap::Scope& scope) {
    constexpr int workers = 8, mapSize = 512;
    const std::vector<Source> sources = Sources();
    std::atomic<std::size_t> next = 0;
    std::vector<std::vector<vec4>> sums(workers, std::vector<vec4>(spots.size(), vec4(0)));
    InParallel(workers, [&](int worker) {
        std::vector<vec4>& sum = sums[static_cast<std::size_t>(worker)];
        for (std::size_t i; (i = next++) < sources.size();) {
            const auto& [way, light, lamp] = sources[i];
            const ShadowMap map(way, mapSize, scope, solid);
            for (std::size_t spot = 0; spot < spots.size(); ++spot) {
                const auto& [position, normal] = spots[spot];
                const float facing = glm::dot(normal, way);
                if (facing > 0) sum[spot] += vec4(light * facing, lamp) * map.Seen(position + normal * 0.1f, 0.06f);
            }
        }
    });
    for (int worker = 1; worker < workers; ++worker)
        for (std::size_t spot = 0; spot < spots.size(); ++spot)
            sums[0][spot] += sums[static_cast<std::size_t>(worker)][spot];
    return std::move(sums[0]);
}

// It takes long to work out, and depends on nothing but the shape of the room.
static std::vector<vec4> KnownLight(const std::vector<Spot>& spots, const Mesh& solid, const ShadowMap::Scope& scope) {
    PictureCache& cache = OnDemand<PictureCache>();
    const std::string name = fmt::format("room.{:016x}-{}", Hash(spots), lightVersion);
    std::vector<vec4> lights(spots.size());
    const std::size_t size = lights.size() * sizeof(vec4);
    if (const auto known = cache.Load(name); known && known->size() == size) {
        std::memcpy(lights.data(), known->data(), size);
        return lights;
    }
    lights = Light(spots, solid, scope);
    cache.Save(name, {reinterpret_cast<const char*>(lights.data()), size});
    return lights;
}

RoomLight::RoomLight(Mesh& solid, const Area& board)
    : area{board.low - 2.5f, board.high + 4.5f},
      size((area.high - area.low) * 6.0f) {
    std::vector<Spot> spots;
    for (const Vertex& vertex : solid.vertices) spots.push_back({vertex.position, vertex.normal});
    for (int i = 0; i < size.x * size.y; ++i) {
        const vec2 step = (vec2(i % size.x, i / size.x) + 0.5f) / vec2(size);
        const vec2 at = area.low + (area.high - area.low) * step;
        const bool isBoard = at.x > board.low.x && at.y > board.low.y && at.x < board.high.x && at.y < board.high.y;
        spots.push_back({{at.x, isBoard ? 0.0f : -0.62f, at.y}, {0, 1, 0}});
    }
    const vec2 middle = (area.low + area.high) / 2.0f;
    const ShadowMap::Scope scope{{middle.x, 0, middle.y}, glm::distance(middle, area.high)};
    const std::vector<vec4> lights = KnownLight(spots, solid, scope);

    const vec3 floor = OpenFloor();
    for (std::size_t i = 0; i < solid.vertices.size(); ++i) {
        const vec3 normal = solid.vertices[i].normal;
        const vec3 bounced = floor * (vec3(0.25f, 0.235f, 0.2f) * (0.5f - 0.5f * normal.y));
        solid.vertices[i].light = lights[i] + vec4(bounced + floor * (0.26f * std::max(-normal.z, 0.0f)), 0);
    }
    ground.assign(lights.begin() + static_cast<std::ptrdiff_t>(solid.vertices.size()), lights.end());
}

}
