#include "engine/physics/between_steps.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"

#include <glm/geometric.hpp>

BetweenSteps::BetweenSteps() {
    for (const Rigidbody* body : Service<Physics>().Bodies()) {
        const Vec3 way = WayBack(*body);
        if (way == Vec3(0)) continue;
        Vec3& place = body->transform.localPosition;
        places.emplace_back(&body->transform, place);
        place += way;
    }
}

BetweenSteps::~BetweenSteps() {
    for (const auto& [transform, place] : places) transform->localPosition = place;
}

// To where it is drawn.
Vec3 BetweenSteps::WayBack(const Rigidbody& body) {
    constexpr float longestWay = 1;  // whoever went farther has leapt
    const Vec3 way = body.place - body.placeBefore;
    const float length = glm::dot(way, way);
    if (length == 0 || length > longestWay * longestWay || body.transform.localPosition != body.place) return Vec3(0);
    return way * (Service<Clock>().StepShare() - 1);
}

Vec3 BetweenSteps::PlaceOf(const GameObject& object) {
    const Ref<Rigidbody> body = object.GetInParents<Rigidbody>();
    return object.transform.Position() + (body && body->IsActive() ? WayBack(*body) : Vec3(0));
}
