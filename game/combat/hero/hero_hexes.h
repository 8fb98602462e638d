#pragma once

#include "game/combat/hero/hero_part.h"
#include "game/combat/units/hit_effect.h"

// What harms monsters by itself while he fights on: elements that fall on them, and a drain of their life.
class HeroHexes : public HeroPart {
public:
    using HeroPart::HeroPart;

    void RefreshElementStrikes();  // one more of each element that he holds
    void Step();                   // once a frame

private:
    void ElementStrike(StatusId element, Vec3 place);
    void DrainLife();

    std::vector<StatusId> pendingStrikes;
    double lastStrikeTime = 0, lastDrainTime = 0;
};
