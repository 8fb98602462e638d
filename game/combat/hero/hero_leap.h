#pragma once

#include "engine/base/ref.h"
#include "game/combat/hero/hero_part.h"

class Timeline;

// Through the air to the place that the hero aims at. Nothing reaches him until he has landed.
class HeroLeap : public HeroPart {
public:
    using HeroPart::HeroPart;

    void LeapToTarget();  // onto the marked monster: abilities add to the landing
    void LeapToPoint();
    void End();  // at once, wherever he is

private:
    void Start(void (HeroLeap::*land)());
    void TouchDown();
    void Land();
    void LandWithAbilities();
    void PullMonsters();

    Ref<Timeline> flight;  // while he is in the air
};
