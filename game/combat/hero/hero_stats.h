#pragma once

#include "game/combat/hero/hero_part.h"
#include "game/combat/units/unit.h"
#include "game/progress/gear/equip_item.h"
#include "game/progress/gear/equip_rows.h"
#include "game/progress/heroes/hero_numbers.h"

// How strong the hero is: built from the hero's row, what the player has bought and wears, and what the run has given.
// ComputeBaseStats gathers what lasts for the run; the others may run at any time and in any order.
class HeroStats : public HeroPart {
public:
    using HeroPart::HeroPart;

    static inline const HeroRow nobody;
    const HeroRow* row = &nobody;  // until he has started
    int maxHpBase = 100;           // before the run's bonuses
    int levelUpHeal = 0;
    int pushForce = 5000;  // of strikes and shots
    float minAttackInterval = 0.1f;

    // Flat reductions of what hits the hero.
    int bonusDamage = 0;  // of ordinary hits
    int stat5Flat = 0;    // of shots
    int stat6Flat = 0;    // of touches
    int stat23Flat = 0;   // of bosses

    ResettableValue<int> extraDamageA;  // added against flyers
    ResettableValue<int> extraDamageB;  // added against walkers
    float healOnDodge = 0;              // share of the full health
    float stat13 = 1;                   // factor of damage to bosses
    float stat24Total = 0;              // chance that a hit kills at once
    float stat25 = 1;                   // factor of healing
    int stat31Flat = 0;                 // health for each monster beaten
    int stat34Flat = 0;                 // attack for each monster beaten
    float stat32 = 0;                   // share by which shields last longer
    float stat33 = 0;                   // share by which shields are stronger
    float lowHpCritBonus = 0;
    float executeChance = 0;  // of hero 1's first strike
    float expFactor = 1, coinFactor = 1;
    std::map<StatusId, float> statusFactors;  // of the damage of the hero's statuses; 1 where there is none
    float lightScale = 1, heavyScale = 1;     // of strikes, by the display mode of their damage

    int shotCounter = 0;  // in this room

    void ComputeBaseStats();
    void GatherGains();   // adds up all abilities and skills: gained_effects.cpp
    void RecomputeAll();  // brings his numbers up to that

    void RecomputeAttack();  // with all that follows from it
    void RecomputeAttackInterval();
    void RecomputeBonusDamage();
    void RecomputeCritMultiplier();
    void RecomputeDodgeChance();
    void RecomputeLifesteal();
    void RecomputeStat24();
    void ComputeStatusMultipliers();
    void ComputeDamageReduction();

    // Shots may miss, and some of a room are stronger. `consume`: it is really fired.
    DamageInfo ApplyMissAndBonuses(bool consume, DamageInfo damage);
    float StatusFactor(StatusId id) const;  // with what the run adds
    bool HasElement(StatusId id) const;     // anything that he does carries it
    float UsualInterval() const;            // of his attacks, before any limit
    bool IsFastest() const;                 // nothing makes them come any sooner

    int FullHealth() const;  // RefreshHp sees to it that this is at least 1
    const StatBonus& Bonus(AffixStat stat) const { return bonuses[static_cast<std::size_t>(stat)]; }

private:
    float Bought(UpgradeKind kind) const;
    HeroNumbers ChallengeNumbers() const;
    void ApplySteadyFire();
    void ApplyMood();
    void ScaleAttack(float factor);
    float ShotFactor() const;

    std::array<StatBonus, affixStatCount> bonuses;  // of all that the hero wears
    int guard = 0;                                  // bonusDamage at the start of the run
    bool hasUpgrades = true;                        // no: a run without equipment and upgrades
    int steadyShots = 0;                            // with Abilities::steadyFire
    bool lastShotMissed = false;
};
