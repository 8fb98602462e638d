#include "game/combat/units/aggro_trail.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "game/core/geometry.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

void AggroTrail::TimedEvent::Fire() {
    if (GameTime() - lastTime <= interval) return;
    lastTime = GameTime();
    event.Send();
}

void AggroTrail::Awake() {
    unit = gameObject.Get<Unit>();
    trail = gameObject.GetInChildren<Trail>();
}

void AggroTrail::Update() {
    for (TimedEvent& each : events) each.Fire();
    if (sweeps && trail) Sweep();
}

// Straight stretches count as one.
void AggroTrail::Sweep() {
    if (drawn) drawn->ForgetTarget(gameObject);
    const std::vector<Trail::Point>& points = trail->Points();
    for (std::size_t i = 1, start = 0; i < points.size(); ++i) {
        const auto way = [&](std::size_t to) {
            return GameUtil::Direction(points[to].position - points[to - 1].position);
        };
        if (i + 1 < points.size() && glm::dot(way(i), way(i + 1)) > 0.9999f) continue;
        Offer(points[start].position, points[i].position);
        start = i;
    }
}

void AggroTrail::Offer(Vec3 from, Vec3 to) {
    const bool isMonsters = gameObject.tag == Tags::monster;
    const unsigned mask = isMonsters ? LayerMask(Layers::hero) : LayerMask(Layers::walker, Layers::flyer);
    const Vec3 way = GameUtil::Direction(GameUtil::WithY(to - from, 0)), side(way.z, 0, -way.x);
    for (const float offset : {-0.5f, 0.0f, 0.5f}) {
        const Vec3 start = GameUtil::WithY(from, 1) + side * (offset * width);
        const auto hit = Physics::Raycast(start, way, glm::distance(from, to), mask);
        if (!hit) continue;
        drawn = hit->collider->gameObject.Get<Unit>();
        if (drawn) drawn->ConsiderTarget({unit, gameObject, 0, weight});
    }
}
