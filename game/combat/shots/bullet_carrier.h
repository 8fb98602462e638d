#pragma once

#include "game/combat/shots/projectile_base.h"
#include "game/core/fixed_step_scheduler.h"

// Changes the flight of a shot at exact times: halts it, turns it, swings it from side to side, lets it fan out. Patterns
// of shots are made of these. What is planned ends with the shot.
//     BulletCarrier& carrier = BulletCarrier::Of(*shot);
//     carrier.Schedule(500, [&] { carrier.FanByAngles({90, 270}); });
class BulletCarrier : public FixedStepScheduler {
public:
    static BulletCarrier& Of(ProjectileBase& bullet);  // every shot can have one

    Ref<ProjectileBase> bullet;

    // More shots of its kind from where it is, with its speed and damage, each turned to the right by so many degrees.
    std::vector<Ref<BulletCarrier>> FanByAngles(const std::vector<float>& angles);
    std::vector<Ref<BulletCarrier>> FanByCount(int count, float from, float to);  // the first one flies ahead

    void Freeze(int ms = 0);                                 // 0: for good
    void Weave(int periodMs, bool invert, float amplitude);  // once to its right, to its left and back to its line
    void Orbit(Vec3 middle, float degreesPerSecond);         // while it flies as before
    void RecycleIfActive();

    void Awake() override { bullet = gameObject.Get<ProjectileBase>(); }
    void OnEnable() override { Reset(); }
    void FixedUpdate() override;
    void OnDisable() override;

private:
    struct {
        int left = 0;  // ms
        float speed = 0, amplitude = 0;
        float angle = 0;  // radians
    } wave;
};
