#pragma once

#include <glm/vec2.hpp>
#include "engine/scene/transform.h"

class GameObject;

// Small questions about places and directions. Angles are in degrees, 0 away from the viewer, 90 to the right.
namespace GameUtil {

inline Vec3 WithY(Vec3 point, float y) { return {point.x, y, point.z}; }
Vec3 Direction(Vec3 way);                  // of length 1; nowhere stays nowhere
Vec3 Forward(const Transform& transform);  // where it looks
Vec3 Right(const Transform& transform);
Quat LookRotation(Vec3 direction);              // upright
void LookAt(Transform& transform, Vec3 point);  // turns on the floor; stays as it is when it stands there
float YawTo(Vec3 from, Vec3 to);
glm::vec2 OctantDirection(float angle);  // the grid direction of an eighth of the circle; {100, 100} outside 0 to 360

}
