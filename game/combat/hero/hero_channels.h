#pragma once

#include "game/combat/hero/hero_part.h"
#include "game/combat/units/hit_effect.h"

class Timeline;

// Attacks that last: a spin, in which he may walk, and a dash into the first monster ahead. PlayerController::EndAction
// ends them, whatever comes between.
class HeroChannels : public HeroPart {
public:
    using HeroPart::HeroPart;

    bool spinActive = false, dashActive = false;
    float spinHitInterval = 0.3f;  // seconds
    float dashSpeed = 50;          // units per second

    bool EarnsShields() const;  // spins do so only when they last
    void StartSpinAttack();
    void StartDashAttack();

    void EnterSkillPose();  // until the action ends, nobody can steer or stun him
    void ApplyEndlessStatus(EffectKind kind);
    void End();

private:
    Timeline& Begin(const std::string& name, float seconds);
    void TickSpin();
    void StepDash();

    EffectKind endlessStatus = EffectKind::None;
    float hitTimer = 0, abilityTimer = 0;
};
