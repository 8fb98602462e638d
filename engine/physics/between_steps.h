#pragma once

#include "engine/scene/transform.h"

#include <utility>
#include <vector>

class GameObject;
class Rigidbody;

// Bodies move in fixed steps, and frames are drawn at other moments. While one of these lives, every body stands where
// it was one step ago, so that it moves evenly from frame to frame. Only pictures may be made meanwhile.
class BetweenSteps {
public:
    BetweenSteps();
    ~BetweenSteps();

    // Where an object is drawn in this frame: for whatever follows it without lying below its body.
    static Vec3 PlaceOf(const GameObject& object);

private:
    static Vec3 WayBack(const Rigidbody& body);

    std::vector<std::pair<Transform*, Vec3>> places;  // where they really are
};
