#include "game/combat/shots/volley.h"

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
