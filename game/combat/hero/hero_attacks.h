#pragma once

#include "engine/base/ordered_map.h"
#include "engine/scene/wired_event.h"
#include "game/combat/hero/hero_part.h"
#include "game/combat/units/hit_effect.h"

// Which attack comes next, and the special attack that heroes 2, 3 and 4 earn by walking.
class HeroAttacks : public HeroPart {
public:
    using HeroPart::HeroPart;

    std::vector<int> burstPattern;         // the numbers of the attacks that take turns
    int burstCount = 0;                    // the number of the one that comes instead when the hit will be critical
    OrderedMap<int, int> attackIndexById;  // number of the attack that an ability brings, by its id; from the prefab

    float specialCooldownBase = -1;  // seconds of walking until the special attack is ready; below 0: there is none
    double lastAttackTime = 0;       // moves on while he stands, so that only walking counts
    OrderedMap<int, HitEffect> skillEffects;  // hero 4's elements, by their numbers from 0

    void SetBurstPattern(bool single);
    void SetRangeBonus(int amount);

    int ChooseSkill();  // below 0: none
    void UpdateSpecialReadiness();
    void OnVolleyFired();  // hero 3

private:
    int AttackOf(int ability, int usual) const;
    int ChooseForElement(int usual) const;
    int ChooseForCharge() const;
    bool HasSpecial() const;
    void FanShot(int count, float fromAngle, float toAngle);
    void ShootOtherTargets(int count);

    bool isReady = false;  // the special attack: a mark tells it
    std::size_t burstCursor = 0;
    int rangeBonus = 0;
};
