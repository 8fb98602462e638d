#pragma once

#include "game/progress/heroes/hero_records.h"
#include "game/progress/heroes/upgrades.h"

// How strong a hero begins his runs. His page and the fight both ask here, so they always agree.
struct HeroNumbers {
    int health = 0, attack = 0;
    int guard = 0;                               // each hit takes this much less
    static constexpr float dodgeChance = 0.05f;  // everybody's

    static HeroNumbers Own(int hero);  // with the upgrades for all heroes, but untrained and without gear
    static HeroNumbers Of(int hero);   // with all that he has
};

float BoughtBonus(const HeroRow& hero, UpgradeKind kind);  // what the bought upgrades are worth to him
