#include "game/combat/shots/volley.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/shots/projectile_base.h"

std::vector<float> Volley::SpreadOffsets(int count) {
    std::vector<float> offsets;
    for (int i = 0; i < count; ++i) {
        const float distance = count % 2 ? static_cast<float>((i + 1) / 2) : i / 2 + 0.5f;
        offsets.push_back(i % 2 ? distance : -distance);
    }
    return offsets;
}

std::vector<Volley::Shot> Volley::Shots() const {
    std::vector<Shot> shots;
    const auto addRow = [&](int count, float yaw) {
        for (const float offset : SpreadOffsets(count)) shots.push_back({yaw, {offset, 0, 0}});
    };
    const auto addFan = [&](int pairs, float middle) {
        const int step = 90 / (pairs + 1);
        for (int i = 1; i <= pairs; ++i)
            for (const int angle : {-i * step, i * step}) shots.push_back({middle + angle, Vec3(0)});
    };
    addRow(forwardShots, 0);
    const std::vector<float> sides = SpreadOffsets(2 * sideShotPairs);
    for (int i = 0; i < sideShotPairs; ++i)
        for (const float yaw : {90.0f, -90.0f}) shots.push_back({yaw, {0, 0, sides[i]}});
    addRow(backShots, 180);
    addFan(forwardFanPairs, 0);
    addFan(backFanPairs, 180);
    return shots;
}

static Volley Ring(int directions) {
    if (directions == 2) return {.backShots = 1};
    if (directions == 8) return {.forwardFanPairs = 1, .sideShotPairs = 1, .backFanPairs = 1, .backShots = 1};
    return {.sideShotPairs = 1, .backShots = 1};
}

void ItemEffects::FirePattern(const Pattern& pattern) {
    for (const auto& [yaw, offset] : Ring(pattern.directions).Shots()) {
        const Quat rotation = FromEuler({0, yaw, 0});
        const Vec3 way = rotation * Vec3(0, 0, 1);
        const Vec3 start = way / (std::abs(way.x) + std::abs(way.z)) * pattern.distance;  // on a square on its tip
        const auto shot = Fire(pattern.prefab, {.place = pattern.middle + offset + start,
                                                .rotation = rotation,
                                                .damage = pattern.damage,
                                                .speed = pattern.damage.source->bulletSpeed});
        if (shot) shot->maxBounces = pattern.bounces;
    }
}
