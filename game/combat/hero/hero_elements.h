#pragma once

#include "game/combat/hero/hero_part.h"
#include "game/combat/units/damage_info.h"

class ItemReel;

// Hero 4's special attacks, each an element that grows in five levels, and how three of them strike others.
class HeroElements : public HeroPart {
public:
    using HeroPart::HeroPart;

    enum Element { Comet, Shield, Lightning, Poison };

    void SetUp();               // hero 4
    void ShowReel(bool shown);  // over his head, with the elements of HeroAttacks::skillEffects
    int Chosen() const;         // below 0: none

    void UseElementSkill(int element);  // twice with ability 4031
    void Strike(const HitEffect& effect);

private:
    void Call(int element);
    void CometStrike(const HitEffect& effect);
    void FanStrike(const HitEffect& effect);
    void BulletRing(const HitEffect& effect);
    void BreakShield(const HitEffect& effect);
    void FireFrostRing(const DamageInfo& damage);

    Ref<ItemReel> reel;
};
