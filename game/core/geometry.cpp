#include "game/core/geometry.h"

#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>

Vec3 GameUtil::Direction(Vec3 way) {
    const float length = glm::length(way);
    return length > 0.00001f ? way / length : Vec3(0);
}

Vec3 GameUtil::Forward(const Transform& transform) { return transform.Rotation() * Vec3(0, 0, 1); }
Vec3 GameUtil::Right(const Transform& transform) { return transform.Rotation() * Vec3(1, 0, 0); }

float GameUtil::YawTo(Vec3 from, Vec3 to) {
    const float angle = glm::degrees(std::atan2(to.x - from.x, to.z - from.z));
    return angle < 0 ? angle + 360 : angle;
}

Quat GameUtil::LookRotation(Vec3 direction) {
    const float pitch = -glm::degrees(std::asin(Direction(direction).y));
    return FromEuler({pitch, YawTo(Vec3(0), direction), 0});
}

void GameUtil::LookAt(Transform& transform, Vec3 point) {
    const Vec3 way = WithY(point - transform.Position(), 0);
    if (glm::length(way) > 0.00001f) transform.SetRotation(LookRotation(way));
}

glm::vec2 GameUtil::OctantDirection(float angle) {
    constexpr glm::vec2 directions[] = {{0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}};
    return angle >= 0 && angle < 360 ? directions[static_cast<int>(angle / 45)] : glm::vec2(100, 100);
}
