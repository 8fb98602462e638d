#include "game/run/ground_probe.h"
#include "engine/physics/physics.h"
#include "game/run/names.h"

Ground GroundProbe::GroundKind(Vec3 point) {
    const auto hits = [from = point - Vec3(0, 100, 0)](int layer) {
        return Physics::Raycast(from, {0, 1, 0}, 130, LayerMask(layer)).has_value();
    };
    return hits(Layers::obstacle) ? Ground::Obstacle : hits(Layers::water) ? Ground::Water : Ground::Free;
}
