#pragma once

#include "game/data/data_table.h"

// A hero: tables/heroes.json, ids 1 to 5.
struct HeroRow : ConfigRow {
    int hp = 100;
    float attack = 10;
    float attackInterval = 1;  // seconds
    float minAttackInterval = 0.1f;
    float critChance = 0;
    float moveSpeed = 10;
    float damageReduction = 0;
    float hitCooldown = 0.3f;
    int pushForce = 5000;
    std::vector<float> growth;   // of bought upgrades: 0 health, 1 attack, 2 attack interval, 3 healing, 6 bonus damage
    std::vector<float> growthB;  // factors of runs without equipment: 0 attack, 1 health
};

// A level inside a run: tables/run_levels.json, ids 1 to 11.
struct LevelUpRow : ConfigRow {
    int expNeeded = 0;
};
