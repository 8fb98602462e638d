#include "engine/physics/shape.h"

#include <glm/geometric.hpp>

#include <algorithm>

Bounds ColliderShape::GetBounds() const {
    const Vec3 reach =
        Vec3(radius) + glm::abs(axes[0]) * half.x + glm::abs(axes[1]) * half.y + glm::abs(axes[2]) * half.z;
    return {center - reach, center + reach};
}

static std::optional<ContactPoint> TouchLines(const ColliderShape& one, const ColliderShape& other) {
    const float reach = one.radius + other.radius;
    Vec3 away = one.center - other.center;
    if (away.x * away.x + away.z * away.z >= reach * reach) return {};
    const float top = std::min(one.center.y + one.half.y, other.center.y + other.half.y);
    const float bottom = std::max(one.center.y - one.half.y, other.center.y - other.half.y);
    away.y = std::min(top - bottom, 0.0f) * (away.y > 0 ? -1 : 1);  // 0 where they stand side by side
    const float distance = glm::length(away);
    if (!(distance < reach)) return {};  // nor does a place that is no number touch anything
    const Vec3 normal = distance > 0 ? away / distance : Vec3(1, 0, 0);
    const float height = std::clamp((top + bottom) / 2, other.center.y - other.half.y, other.center.y + other.half.y);
    return ContactPoint{Vec3(other.center.x, height, other.center.z) + normal * other.radius, normal, reach - distance};
}

// The point of the line that is nearest to the box, both seen from the box.
static Vec3 NearestOfLine(const ColliderShape& line, const ColliderShape& box) {
    const Vec3 middle = (line.center - box.center) * box.axes, up = Vec3(0, 1, 0) * box.axes;
    float low = -line.half.y, high = line.half.y;
    Vec3 nearest = middle;
    for (int i = 0; i < 12 && high > low; ++i) {
        const float slope = glm::dot(nearest - glm::clamp(nearest, -box.half, box.half), up);
        if (slope == 0) break;
        (slope > 0 ? high : low) = (low + high) / 2;
        nearest = middle + up * ((low + high) / 2);
    }
    return nearest;
}

// In the box: it leaves through the side by which it came, or else through the nearest.
static ContactPoint TouchInside(Vec3 place, const ColliderShape& box, Vec3 way) {
    const float length = glm::length(way);
    Vec3 entry = place;
    if (length > 0)
        if (const float gone = Distance({place - way, way / length, length}, box); gone < length)
            entry -= way * (1 - gone / length);
    const Vec3 normal = NormalAt(box, entry);
    const float depth = glm::dot(glm::abs(normal * box.axes), box.half) - glm::dot(place - box.center, normal);
    return {place + normal * depth, normal, depth};
}

static std::optional<ContactPoint> TouchBox(const ColliderShape& line, const ColliderShape& box, Vec3 way) {
    const Vec3 place = NearestOfLine(line, box);
    const Vec3 surface = glm::clamp(place, -box.half, box.half);
    const float distance = glm::distance(place, surface);
    if (!(distance < line.radius)) return {};
    if (distance > 0)
        return ContactPoint{box.center + box.axes * surface, box.axes * (place - surface) / distance,
                            line.radius - distance};
    ContactPoint touch = TouchInside(box.center + box.axes * place, box, way);
    touch.depth += line.radius;
    return touch;
}

// Two boxes are apart if one of their sides, or a plane along an edge of each, parts them.
static std::optional<ContactPoint> TouchBoxes(const ColliderShape& one, const ColliderShape& other) {
    const Vec3 between = one.center - other.center;
    ContactPoint touch{{}, {}, noHit};
    const auto parts = [&](Vec3 axis) {
        const float length = glm::length(axis);
        if (length < 0.001f) return false;
        axis /= length;
        const Vec3 width = glm::abs(axis * one.axes) * one.half + glm::abs(axis * other.axes) * other.half;
        const float gap = glm::dot(between, axis), depth = width.x + width.y + width.z - std::abs(gap);
        if (depth < touch.depth) touch = {{}, gap < 0 ? -axis : axis, depth};
        return !(depth > 0);
    };
    for (int i = 0; i < 3; ++i) {
        if (parts(one.axes[i]) || parts(other.axes[i])) return {};
        for (int j = 0; j < 3; ++j)
            if (parts(glm::cross(one.axes[i], other.axes[j]))) return {};
    }
    touch.point = other.center + other.axes * glm::clamp(between * other.axes, -other.half, other.half);
    return touch;
}

std::optional<ContactPoint> FindContactPoint(const ColliderShape& shape, const ColliderShape& other, Vec3 way) {
    if (shape.IsLine() && other.IsLine()) return TouchLines(shape, other);
    if (shape.IsLine()) return TouchBox(shape, other, way);
    if (!other.IsLine()) return TouchBoxes(shape, other);
    std::optional<ContactPoint> touch = TouchBox(other, shape, -way);
    if (touch) touch->normal = -touch->normal;
    return touch;
}

static float DistanceToSphere(Vec3 offset, Vec3 direction, float radius) {
    const float b = glm::dot(offset, direction), c = glm::dot(offset, offset) - radius * radius;
    const float root = b * b - c;
    return c > 0 && b < 0 && root >= 0 ? -b - std::sqrt(root) : noHit;
}

static float DistanceToLine(const Ray& ray, const ColliderShape& line) {
    Vec3 offset = ray.from - line.center;
    const Vec3 direction = ray.direction;
    // Seen from above the line is a circle.
    const float a = direction.x * direction.x + direction.z * direction.z;
    const float b = offset.x * direction.x + offset.z * direction.z;
    const float c = offset.x * offset.x + offset.z * offset.z - line.radius * line.radius;
    const float root = b * b - a * c;
    if (root < 0 || (c > 0 && b >= 0)) return noHit;
    const float entry = c > 0 ? (-b - std::sqrt(root)) / a : 0;
    const float height = offset.y + direction.y * entry;
    if (std::abs(height) <= line.half.y) return c > 0 ? entry : noHit;
    offset.y -= std::copysign(line.half.y, height);  // it can only meet the cap on that side
    return DistanceToSphere(offset, direction, line.radius);
}

static float DistanceToBox(const Ray& ray, const ColliderShape& box) {
    const Vec3 from = (ray.from - box.center) * box.axes, direction = ray.direction * box.axes;
    float entry = -noHit, exit = noHit;
    for (int i = 0; i < 3; ++i) {
        if (direction[i] == 0) {
            if (std::abs(from[i]) >= box.half[i]) return noHit;
            continue;
        }
        const float middle = -from[i] / direction[i], reach = std::abs(box.half[i] / direction[i]);
        entry = std::max(entry, middle - reach);
        exit = std::min(exit, middle + reach);
    }
    return entry >= 0 && entry <= exit ? entry : noHit;
}

// Goes ahead by the distance to the shape until there is none left.
static float DistanceToRounded(const Ray& ray, const ColliderShape& box) {
    const Vec3 from = (ray.from - box.center) * box.axes, direction = ray.direction * box.axes;
    float way = 0;
    for (int i = 0; i < 64 && way <= ray.length; ++i) {
        const Vec3 place = from + direction * way;
        const float gap = glm::distance(place, glm::clamp(place, -box.half, box.half)) - box.radius;
        if (gap < 0.001f) return way == 0 && gap < 0 ? noHit : way;
        way += gap;
    }
    return noHit;
}

float Distance(const Ray& ray, const ColliderShape& shape) {
    if (shape.IsLine()) return DistanceToLine(ray, shape);
    return shape.radius == 0 ? DistanceToBox(ray, shape) : DistanceToRounded(ray, shape);
}

Vec3 NormalAt(const ColliderShape& shape, Vec3 surface) {
    const Vec3 place = (surface - shape.center) * shape.axes;
    const Vec3 away = place - glm::clamp(place, -shape.half, shape.half);
    if (shape.radius > 0) return shape.axes * glm::normalize(away);
    const Vec3 outside = glm::abs(place) - shape.half;
    const int side = outside.x > outside.y ? (outside.x > outside.z ? 0 : 2) : (outside.y > outside.z ? 1 : 2);
    return shape.axes[side] * std::copysign(1.0f, place[side]);
}
