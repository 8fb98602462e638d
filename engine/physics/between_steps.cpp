#include "engine/physics/between_steps.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"

#include <glm/geometric.hpp>

BetweenSteps::BetweenSteps() {
    constexpr float longestWay = 1;  // whoever went farther has leapt
    const float share = Service<Clock>().StepShare();
    for (const Rigidbody* body : Service<Physics>().Bodies()) {
        Vec3& place = body->transform.localPosition;
        const Vec3 way = body->place - body->placeBefore;
        const float length = glm::dot(way, way);
        if (length == 0 || length > longestWay * longestWay || place != body->place) continue;
        places.emplace_back(&body->transform, place);
        place = body->placeBefore + way * share;
    }
}

BetweenSteps::~BetweenSteps() {
    for (const auto& [transform, place] : places) transform->localPosition = place;
}
