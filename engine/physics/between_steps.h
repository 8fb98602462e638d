#pragma once

#include "engine/scene/transform.h"

#include <utility>
#include <vector>

// Bodies move in fixed steps, and frames are drawn at other moments. While one of these lives, every body stands where
// it was one step ago, so that it moves evenly from frame to frame. Only pictures may be made meanwhile.
class BetweenSteps {
public:
    BetweenSteps();
    ~BetweenSteps();

private:
    std::vector<std::pair<Transform*, Vec3>> places;  // where they really are
};
