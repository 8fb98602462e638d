#pragma once

#include "engine/scene/transform.h"
#include "game/combat/hero/hero_part.h"

// Where the hero may go when it isn't the player who moves him. What he can't cross ends his way, and so do pits, hot wax
// and needles, as wide as he is.
class HeroFooting : public HeroPart {
public:
    using HeroPart::HeroPart;

    bool CanGo(Vec3 way, unsigned others = 0) const;  // straight from where he is; `others`: layers that bar him, too
    static bool CanStandAt(Vec3 place);
    void HoldGround() const;  // against monsters who crowd him, in every fixed step

    static bool CrossesObstacles();
    static bool CrossesWater();  // and then no pit catches him
};
