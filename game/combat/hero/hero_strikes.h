#pragma once

#include "game/combat/hero/hero_part.h"
#include "game/combat/units/damage_info.h"

// Blows that reach everybody ahead or around, and the shield that some of them raise. Their settings stand in the texts of
// the hero's attacks.
class HeroStrikes : public HeroPart {
public:
    using HeroPart::HeroPart;

    struct Fan {
        float scale = 1;        // of the hero's damage
        float halfAngle = 30;   // degrees
        float rangeFactor = 1;  // of the hero's attack range
    };
    void RaycastStrike(const Fan& fan, bool isHeavy = false, float chargePerHit = 0);
    void SwingStrike(const Fan& fan, bool isCritical = false, bool isShort = false);  // a short one ignores the range
    void SpawnStrike(const std::string& zone, float forwardOffset);                   // leaves a zone that hurts

    void ApplyHitAbilityEffect();  // the shield of ability 5017, and what others add to it

    void Strike(Unit& unit, const DamageInfo& damage);                     // and pushes it away
    std::vector<Ref<Unit>> FindInFan(float halfAngle, float reach) const;  // 180 degrees: all around

private:
    void ShowStreak(const char* look, float halfAngle, float reach) const;
    void BurstShield(float share) const;
};
