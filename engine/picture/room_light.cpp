#include "engine/picture/room_light.h"
#include "engine/base/services.h"
#include "engine/picture/parallel.h"
#include "engine/picture/picture_cache.h"
#include "engine/picture/room.h"

#include <fmt/format.h>
#include <glm/geometric.hpp>
#include <glm/gtc/packing.hpp>

#include <cmath>
#include <cstring>

namespace Workshop {

using glm::vec2;
using glm::vec3;
using glm::vec4;

namespace {
struct Source {
    vec3 way, light;
    float lamp;  // its share of the lamp
};
}

// The lamp is a disc, so that its shadows have soft edges.
static std::vector<Source> MakeSources() {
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

static const std::vector<Source>& Sources() {
    static const std::vector<Source> all = MakeSources();
    return all;
}

RoomLight::RoomLight(const Mesh& solid, const Area& board)
    : area{board.low - 2.5f, board.high + 4.5f},
      size((area.high - area.low) * 6.0f),
      solid(solid) {
    for (const Vertex& vertex : solid.vertices) spots.push_back({vertex.position, vertex.normal});
    for (int i = 0; i < size.x * size.y; ++i) {
        const vec2 step = (vec2(i % size.x, i / size.x) + 0.5f) / vec2(size);
        const vec2 at = area.low + (area.high - area.low) * step;
        const bool isBoard = at.x > board.low.x && at.y > board.low.y && at.x < board.high.x && at.y < board.high.y;
        spots.push_back({{at.x, isBoard ? 0.0f : tableHeight, at.y}, {0, 1, 0}});
    }
    const vec2 middle = (area.low + area.high) / 2.0f;
    scope = {{middle.x, 0, middle.y}, glm::distance(middle, area.high)};

    // The name depends on nothing but the shape of the room.
    name = fmt::format("room.{:016x}-{}", Hash(spots), LightVersion());
    light.resize(spots.size());
    const std::size_t bytes = light.size() * sizeof light[0];
    if (const auto known = OnDemand<PictureCache>().Load(name); known && known->size() == bytes) {
        std::memcpy(light.data(), known->data(), bytes);
        done = Sources().size();
    } else {
        sums.resize(spots.size(), vec4(0));
    }
}

bool RoomLight::Add(int sides) {
    constexpr int mapSize = 512;
    const Source* const first = Sources().data() + done;
    const int count = std::min(sides, static_cast<int>(Sources().size() - done));
    if (count == 0) return false;
    std::vector<ShadowMap> maps(static_cast<std::size_t>(count));
    InParallel(count,
               [&](int i) { maps[static_cast<std::size_t>(i)] = ShadowMap(first[i].way, mapSize, scope, solid); });
    InParallel(count, [&](int part) {
        const std::size_t from = spots.size() * part / count, to = spots.size() * (part + 1) / count;
        for (int i = 0; i < count; ++i)
            for (std::size_t spot = from; spot < to; ++spot) {
                const auto& [position, normal] = spots[spot];
                const float facing = glm::dot(normal, first[i].way);
                if (facing > 0)
                    sums[spot] +=
                        vec4(first[i].light * facing, first[i].lamp) * maps[i].Seen(position + normal * 0.1f, 0.06f);
            }
    });
    done += static_cast<std::size_t>(count);
    if (done == Sources().size()) Keep();
    return true;
}

void RoomLight::Keep() {
    std::ranges::transform(sums, light.begin(), [](const vec4& sum) { return glm::packHalf4x16(sum); });
    OnDemand<PictureCache>().Save(name, {reinterpret_cast<const char*>(light.data()), light.size() * sizeof light[0]});
}

void RoomLight::Shine(Mesh& mesh) const {
    const vec3 floor = OpenFloor();
    for (std::size_t i = 0; i < mesh.vertices.size(); ++i) {
        const vec3 normal = mesh.vertices[i].normal;
        const vec3 bounced = floor * (vec3(0.25f, 0.235f, 0.2f) * (0.5f - 0.5f * normal.y));
        mesh.vertices[i].light =
            glm::unpackHalf4x16(light[i]) + vec4(bounced + floor * (0.26f * std::max(-normal.z, 0.0f)), 0);
    }
}

const std::uint64_t* RoomLight::Ground() const { return &light[solid.vertices.size()]; }

}
