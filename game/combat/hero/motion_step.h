#pragma once

#include "game/combat/units/unit.h"

// An orb or a blade beside the hero, which hurts the monsters that it touches. It slides along its parent's x axis: away
// from the middle while he walks, and back while he stands.
class MotionStep : public Component {
public:
    enum class Mode { Slides = 1, Still };

    // From the prefab.
    float innerLimit = 1.5f, outerLimit = 3;  // units from the middle
    float speed = 0.1f;                       // units in a fixed step
    bool invert = false;                      // out while he stands
    float sweepLimit = 6, sweepDuration = 1;  // of StartSweep

    // Arms it: `damage` is that of each touch, which also brings the status.
    void Apply(StatusId status, Unit& from, int amount, Mode newMode = Mode::Slides);
    void StartSweep();  // once out and back, whatever he does

    void FixedUpdate() override;
    void OnTriggerEnter(Collider& other) override;

private:
    float Distance() const { return std::abs(transform.localPosition.x); }

    Mode mode = Mode::Slides;
    StatusId statusId = StatusId::None;
    Ref<Unit> owner;
    int damage = 0;
    enum class Sweep { None, Out, Back } sweep = Sweep::None;
    float sweepSpeed = 0;  // units per second
};
