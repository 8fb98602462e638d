#pragma once

#include "engine/scene/transform.h"

#include <optional>

struct Bounds {
    Vec3 min{0, 0, 0};
    Vec3 max{0, 0, 0};

    bool operator==(const Bounds&) const = default;
};

// What a collider is to the formulas: a box with rounded edges. A sphere is nothing but its radius, a capsule is a
// standing line with one, a plain box has none. Spheres and capsules always stand upright.
struct ColliderShape {
    Vec3 center{0, 0, 0};
    float radius = 0;
    Vec3 half{0, 0, 0};  // from the centre to the sides, without the radius
    glm::mat3 axes{1};   // the box's own directions

    bool IsLine() const { return half.x == 0; }
    Bounds GetBounds() const;
};

struct ContactPoint {
    Vec3 point;
    Vec3 normal;  // from the other shape to this one
    float depth;  // how far one has to move along it
};

// `way` is how the shape has come here, seen from the other: it tells through which side it got into a box.
std::optional<ContactPoint> FindContactPoint(const ColliderShape& shape, const ColliderShape& other,
                                             Vec3 way = {0, 0, 0});

struct Ray {
    Vec3 from;
    Vec3 direction;  // of length 1
    float length;
};

constexpr float noHit = 1e30f;
float Distance(const Ray& ray,
               const ColliderShape& shape);  // to its surface; noHit if it is missed, or if the ray starts in it
Vec3 NormalAt(const ColliderShape& shape, Vec3 surface);
