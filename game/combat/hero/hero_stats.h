#pragma once

#include "game/combat/hero/hero_part.h"
#include "game/combat/units/unit.h"
#include "game/progress/hero_records.h"

// How strong the hero is: built from the hero's row, what the player has bought and wears, and what the run has given.
class HeroStats : public HeroPart {
public:
    using HeroPart::HeroPart;

    const HeroRow* row = nullptr;
    int maxHpBase = 100;  // before the run's bonuses
    int levelUpHeal = 0;
    int pushForce = 5000;  // of strikes and shots

    // Flat reductions of what hits the hero.
    int bonusDamage = 0;  // of ordinary hits,
    int stat5Flat = 0;    // shots,
    int stat6Flat = 0;    // touches,
    int stat23Flat = 0;   // and bosses

    float healOnDodge = 0;    // share of the full health
    float stat13 = 1;         // factor of damage to bosses
    float stat24Total = 0;    // chance that a hit kills at once
    float stat25 = 1;         // factor of healing
    float executeChance = 0;  // of hero 1's first strike
    float expFactor = 1, coinFactor = 1;
    float roomClearDropChance = 0;            // of a gem from a boss room
    std::map<StatusId, float> statusFactors;  // of the damage of the hero's statuses; 1 where there is none
};
