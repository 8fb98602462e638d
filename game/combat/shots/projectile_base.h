#pragma once

#include "game/combat/units/unit.h"

// What a shot can do besides flying straight. `enabled` may change in flight; the prefab's value comes back with the
// next one.
struct HomingSetting {
    bool enabled = false;
    Ref<GameObject> target;
};
struct ReturnSetting {  // out and back
    bool enabled = false;
    float outTime = 0;   // seconds until it halts,
    float holdTime = 0;  // and until it turns back
};
struct SplitSetting {
    bool enabled = false;
    int count = 0;
    float damageFactor = 1;  // of the children
    int generations = 1;     // how many times it splits in all
    float delay = -1;        // seconds after the launch; below 0 at its end
    float childSpeed = 0;    // 0: the parent's
};

// A shot. It comes from the object pool and goes back there:
//     const auto shot = ObjectPool::Spawn("arrow", holder, place, rotation)->Get<ProjectileBase>();
//     shot->speed = 20, shot->damage = CreateDamage();
//     shot->Launch();
class ProjectileBase : public Component {
public:
    float speed = 20;  // units per second, forwards
    float speedFactor = 1;
    float acceleration = 0;
    float lifetime = 10;  // seconds; set it before the launch
    DamageInfo damage;    // its source is the shooter
    std::vector<StatusId> statusIds;
    Vec3 targetPoint{0, 0, 0};  // where lobbed shots aim
    int maxBounces = 0;
    float penetration = 0;     // 0: the first unit ends it; else the share of the damage that each next one takes
    bool endOnExpire = false;  // onEnd also runs when its time is over
    bool randomSpeed = false;  // of lobbed shots
    HomingSetting homing;
    ReturnSetting returnFlight;
    SplitSetting split;
    std::function<void()> onStep;  // every fixed step
    std::function<void()> onEnd;   // at its end and at every bounce

    double launchTime = 0;

    virtual void Launch();
    void FixedUpdate() override;
};
