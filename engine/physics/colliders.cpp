#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

#include <glm/geometric.hpp>

#include <algorithm>

Ref<Rigidbody> Collider::GetRigidbody() const { return gameObject.GetInParents<Rigidbody>(); }

void Collider::OnEnable() {
    Physics& physics = Service<Physics>();
    number = ++physics.lastNumber;
    hasMoved = false;
    physics.colliders.push_back(this);
    physics.placesChanged = true;
    ++Service<Scene>().changes;
}

void Collider::OnDisable() {
    Physics& physics = Service<Physics>();
    const auto byNumber = [](const Collider* each, unsigned wanted) { return each->number < wanted; };
    physics.colliders.erase(std::lower_bound(physics.colliders.begin(), physics.colliders.end(), number, byNumber));
    physics.placesChanged = true;
}

static unsigned CallbacksOn(const GameObject& object) {
    unsigned callbacks = 0;
    for (const auto& each : object.Components())
        if (each->IsActive()) callbacks |= each->type.callbacks;
    return callbacks & (hasTrigger | hasCollision);
}

void Collider::FindListeners() {
    body = GetRigidbody().Get();
    if (body && !body->IsActive()) body = nullptr;
    heeds = CallbacksOn(gameObject) | (body ? CallbacksOn(body->gameObject) : 0);
}

static Vec3 Size(const Transform& transform) { return glm::abs(transform.Scale()); }

ColliderShape SphereCollider::GetShape() const {
    const Vec3 scale = Size(transform);
    return {transform.ToWorld(center), radius * std::max({scale.x, scale.y, scale.z})};
}

ColliderShape CapsuleCollider::GetShape() const {
    const Vec3 scale = Size(transform);
    const float wide = radius * std::max(scale.x, scale.z);
    return {transform.ToWorld(center), wide, {0, std::max(height * scale.y / 2 - wide, 0.0f), 0}};
}

static bool IsSame(const std::vector<Transform>& before, const Transform* now) {
    for (const Transform& each : before) {
        if (*now != each) return false;  // nor may it have got another parent, so both end together
        now = now->parent;
    }
    return !before.empty();
}

ColliderShape BoxCollider::GetShape() const {
    if (center == shapeCenter && size == shapeSize && IsSame(shapePlace, &transform)) return shape;
    shapeCenter = center, shapeSize = size;
    shapePlace.clear();
    for (const Transform* each = &transform; each; each = each->parent) shapePlace.push_back(*each);
    return shape = Measure();
}

// Measured along its edges, since the objects above may stretch it in a direction that is not its own.
ColliderShape BoxCollider::Measure() const {
    ColliderShape shape{transform.ToWorld(center)};
    for (int i = 0; i < 3; ++i) {
        const Vec3 edge = transform.ToWorld(center + shape.axes[i]) - shape.center;
        const float length = glm::length(edge);
        shape.half[i] = std::max(length * std::abs(size[i]) / 2, 0.0001f);
        if (length > 0) shape.axes[i] = edge / length;
    }
    return shape;
}

void Rigidbody::OnEnable() {
    place = placeBefore = transform.localPosition;
    Service<Physics>().bodies.push_back(this);
    ++Service<Scene>().changes;
}

void Rigidbody::OnDisable() {
    std::erase(Service<Physics>().bodies, this);
    ++Service<Scene>().changes;
}

void Rigidbody::Move(Vec3 way) {
    way.y = 0;
    if (way == Vec3(0)) return;
    moved += way;
    transform.SetPosition(transform.Position() + way);
}

void Rigidbody::Hit(Vec3 wall) {
    const float speed = glm::dot(velocity, wall);
    if (speed < 0) velocity -= wall * speed;
}
