#pragma once

#include "game/combat/hero/hero_part.h"
#include "game/combat/units/unit.h"

// How a hero gets room for himself: a blow all round that throws everybody back, and a slide away from them.
class HeroRetreat : public HeroPart {
public:
    using HeroPart::HeroPart;

    void SweepStrike(float radius, float chance);
    void Backstep();  // for the rest of his attack; a step of the player's ends it
    void End();

private:
    Ref<Timeline> slide;
};
