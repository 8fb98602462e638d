#pragma once

#include "engine/scene/transform.h"

#include <vector>

// Shots that start together: some ahead and behind, side by side, some to both sides, and fans between these.
struct Volley {
    int forwardShots = 1, forwardFanPairs = 0, sideShotPairs = 0, backFanPairs = 0, backShots = 0;
    int lines = 1;  // volleys, 0.3 s apart

    struct Shot {
        float yaw;    // degrees to the right of the shooter's way
        Vec3 offset;  // of its start, as the shooter sees it
    };
    std::vector<Shot> Shots() const;

    static std::vector<float> SpreadOffsets(int count);  // of parallel shots, to the right
};
