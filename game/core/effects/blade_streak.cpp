#include "game/core/effects/blade_streak.h"
#include "engine/base/clock.h"
#include "engine/picture/picture.h"

#include <algorithm>

void BladeStreak::Awake() { lines = gameObject.GetAllInChildren<Line>(); }

void BladeStreak::OnEnable() {
    startTime = GameTime();
    for (const Ref<Line>& each : lines) each->points.clear();
}

void BladeStreak::LateUpdate() {
    const float blade = static_cast<float>(GameTime() - startTime) * speed, whole = 2 * halfAngle;
    for (const Ref<Line>& each : lines) Draw(*each, std::clamp(blade - tail, 0.0f, whole), std::min(blade, whole));
}

// Degrees from where the blow begins.
void BladeStreak::Draw(Line& line, float from, float to) const {
    constexpr float step = 6;  // short enough to look round
    line.points.clear();
    if (from >= to) return;
    const Vec3 place = line.transform.localPosition;
    const int count = static_cast<int>((to - from) / step) + 1;
    for (int i = 0; i <= count; ++i) {
        const float angle = from + (to - from) * static_cast<float>(i) / static_cast<float>(count) - halfAngle;
        const Quat turn = transform.Rotation() * FromEuler({0, startsLeft ? angle : -angle, 0});
        line.points.push_back(transform.Position() + Vec3(0, place.y, 0) + turn * Vec3(0, 0, place.z * reach));
    }
}
