#pragma once

#include "engine/scene/component.h"

class NavAgent;
class Timeline;

// How a monster gets about. All places are in the world.
class Mover : public Component {
public:
    float speed = 0;        // units per second, now
    float turnSpeed = 180;  // degrees per second

    virtual void SetSpeed(float unitsPerSecond, float degreesPerSecond);
    virtual void MoveTo(Vec3) {}  // and stops there
    virtual void Follow(Vec3) {}  // called every fixed step, with a place that moves
    virtual void Warp(Vec3 place) { transform.SetPosition(place); }
    virtual void Stop();
    void Drive();  // one fixed step ahead, wherever it looks

protected:
    void Arrive();  // the walking clip ends

    Ref<Timeline> moveTween;  // that of the last MoveTo
};

// Finds its way round obstacles, and past other walkers.
class NavAgentMover : public Mover {
public:
    void Awake() override;
    void SetSpeed(float unitsPerSecond, float degreesPerSecond) override;
    void MoveTo(Vec3 place) override;
    void Follow(Vec3 place) override;
    void Warp(Vec3 place) override;
    void Stop() override;

private:
    Ref<NavAgent> agent;
};

// Goes straight, as flyers do, but not into a wall.
class TargetMover : public Mover {
public:
    void MoveTo(Vec3 place) override;
    void Follow(Vec3 place) override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnCollisionExit(const Collision& collision) override;

private:
    Vec3 fromWall{0, 0, 0};  // away from the one that it touches
};

// Only ever goes ahead, and bounces off walls at a constant speed. For rolling things.
class ForwardMover : public Mover {
public:
    static constexpr float bounceSpeed = 10;
    void FixedUpdate() override;
    void OnCollisionEnter(const Collision& collision) override;

private:
    Vec3 velocity{0, 0, 0};  // before the wall took its share
};
