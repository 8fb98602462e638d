#pragma once

#include "game/combat/hero/hero_part.h"
#include "game/combat/units/hit_effect.h"

// What happens by itself while he fights on: elements fall on monsters, their life flows to him, and now and then
// nothing can hurt him.
class HeroHexes : public HeroPart {
public:
    using HeroPart::HeroPart;

    void RefreshElementStrikes();  // one more of each element that he holds
    void Step();                   // once a frame

private:
    void ElementStrike(StatusId element, Vec3 place);
    void DrainLife();
    void TakeBreath();

    std::vector<StatusId> pendingStrikes;
    double lastStrikeTime = 0, lastDrainTime = 0, lastBreathTime = 0;
};
