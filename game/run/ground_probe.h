#pragma once

#include "engine/scene/transform.h"

// What stands on the floor at a point, whatever its height.
enum class Ground { Free, Obstacle, Water };

class GroundProbe {
public:
    static Ground GroundKind(Vec3 point);
};
