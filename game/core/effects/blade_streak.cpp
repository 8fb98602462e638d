#include "game/core/effects/blade_streak.h"
#include "engine/base/clock.h"
#include "engine/physics/between_steps.h"
#include "engine/picture/picture.h"

#include <algorithm>

void BladeStreak::Awake() {
    for (const Ref<Line>& body : gameObject.GetAllInChildren<Line>()) {
        Line& tip = body->gameObject.AddChild("Tip").Add<Line>();
        tip.color = tip.endColor = body->endColor;
        tip.startWidth = body->endWidth;
        tip.endWidth = 0;
        tip.nearer = body->nearer;
        streaks.push_back({body, tip});
    }
}

void BladeStreak::OnEnable() {
    startTime = GameTime();
    for (const auto& [body, tip] : streaks) body->points.clear(), tip->points.clear();
}

void BladeStreak::LateUpdate() {
    if (owner) transform.SetPosition(BetweenSteps::PlaceOf(*owner));
    const float blade = static_cast<float>(GameTime() - startTime) * speed, whole = 2 * halfAngle;
    const float from = std::clamp(blade - tail, 0.0f, whole), to = std::min(blade, whole);
    const float tip = from + (to - from) * 0.75f;
    for (const Streak& each : streaks) {
        const Vec3 place = each.body->transform.localPosition;
        Draw(*each.body, place, from, tip);
        Draw(*each.tip, place, std::max(from, tip - 0.4f), to);  // without a seam
    }
}

// Degrees from where the blow begins.
void BladeStreak::Draw(Line& line, Vec3 place, float from, float to) const {
    constexpr float step = 6;  // short enough to look round
    line.points.clear();
    if (from >= to) return;
    const int count = static_cast<int>((to - from) / step) + 1;
    for (int i = 0; i <= count; ++i) {
        const float angle = from + (to - from) * static_cast<float>(i) / static_cast<float>(count) - halfAngle;
        const Quat turn = transform.Rotation() * FromEuler({0, startsLeft ? angle : -angle, 0});
        line.points.push_back(transform.Position() + Vec3(0, place.y, 0) + turn * Vec3(0, 0, place.z * reach));
    }
}
