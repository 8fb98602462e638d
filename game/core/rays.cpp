#include "game/core/rays.h"
#include "engine/physics/physics.h"
#include "game/core/geometry.h"

#include <glm/geometric.hpp>

#include <algorithm>

using Colliders = std::vector<Ref<Collider>>;

static void AddOnce(Colliders& list, const Ref<Collider>& collider) {
    if (std::find(list.begin(), list.end(), collider) == list.end()) list.push_back(collider);
}

Colliders GameUtil::RaycastFan(const Fan& fan) {
    Colliders found;
    for (int i = 0; i <= fan.count; ++i) {
        const float yaw = 2 * fan.halfAngle / fan.count * i - fan.halfAngle;
        const Vec3 direction = FromEuler({0, yaw, 0}) * fan.rotation * Vec3(0, 0, 1);
        for (const RayHit& hit : Physics::RaycastAll(fan.origin, direction, fan.length, fan.mask))
            AddOnce(found, hit.collider);
    }
    return found;
}

// Three rays side by side, as wide as the line.
static void RaycastBand(Colliders& found, Vec3 from, Vec3 to, float width, unsigned mask) {
    const Vec3 way = GameUtil::Direction(to - from);
    const Vec3 side = FromEuler({0, 90, 0}) * way * (width / 2);
    for (const Vec3& offset : {Vec3(0), side, -side})
        if (const auto hit = Physics::Raycast(from + offset, way, glm::distance(from, to), mask))
            AddOnce(found, hit->collider);
}

Colliders GameUtil::LineHits(const Line& line, unsigned mask) {
    constexpr float height = 2;
    Colliders found;
    const auto& points = line.points;
    for (std::size_t start = 0, i = 1; i < points.size(); ++i) {
        const bool goesStraightOn =
            i + 1 < points.size() &&
            glm::distance(Direction(points[i + 1] - points[i]), Direction(points[start + 1] - points[start])) < 1e-5f;
        if (goesStraightOn) continue;
        RaycastBand(found, WithY(points[start], height), WithY(points[i], height), line.startWidth, mask);
        start = i;
    }
    return found;
}

Ref<Line> GameUtil::CreateAimLine(GameObject& owner, unsigned mask, float tilt, float width) {
    const Vec3 place = owner.transform.Position();
    const Vec3 direction = Direction(Forward(owner.transform) + Vec3(0, tilt, 0));
    const auto hit = Physics::Raycast(WithY(place, 0.1f), direction, 100, mask);
    if (!hit) return nullptr;
    Line& line = owner.AddChild("Aim").Add<Line>();
    line.points = {WithY(place, width), WithY(hit->collider->transform.Position(), 1.1f)};
    line.startWidth = line.endWidth = width;
    line.color = {255, 0, 0, 110};
    line.endColor = {255, 0, 0, 30};
    line.onGround = true;
    return line;
}

void GameUtil::DrawBounceLine(const GameObject& owner, Line& line, int bounces, unsigned mask, float yaw) {
    line.gameObject.SetActive(true);
    line.points = {WithY(owner.transform.Position(), line.endWidth)};
    Vec3 way = owner.transform.Rotation() * FromEuler({0, yaw, 0}) * Vec3(0, 0, 1);
    for (int i = 0; i <= bounces; ++i) {
        const auto hit = Physics::Raycast(WithY(line.points.back(), 0.5f), Direction(WithY(way, 0)), 100, mask);
        if (!hit) return;
        line.points.push_back(WithY(hit->point, line.endWidth));
        way = glm::reflect(way, hit->normal);
    }
}
