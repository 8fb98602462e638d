#pragma once

#include "engine/scene/component.h"

// How a monster gets about. Walkers find their way round obstacles, flyers go straight. All places are in the world.
class Mover : public Component {
public:
    float speed = 0;  // units per second, now

    virtual void SetSpeed(float unitsPerSecond, float degreesPerSecond) = 0;
    virtual void MoveTo(Vec3 place) = 0;  // and stops there
    virtual void Follow(Vec3 place) = 0;  // called every fixed step, with a place that moves
    virtual void Drive(float speed) = 0;  // one fixed step ahead, wherever it looks
    virtual void Warp(Vec3 place) = 0;
    virtual void Stop() = 0;
};
