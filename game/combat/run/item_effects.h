#pragma once

#include "engine/base/services.h"
#include "game/combat/units/damage_info.h"
#include "game/data/player/game_progress.h"

#include <map>

// An ability or item of a run: tables/abilities.json. Lists with one entry for each mode start with mode 0.
struct AbilityRow : ConfigRow {
    int kind = 0;  // 0 for all heroes, 1 to 5 for one, 97 from special offers, 99 where it is allowed in addition
    int intValue = 0;
    float value = 0;                   // stands in thousandths in the table,
    float hpFactor = 0;                // and this one in hundredths
    int group = 0;                     // of one family
    std::vector<int> needs, excludes;  // other ids
    std::vector<int> maxCountByMode;   // -1: as many as one likes
    std::vector<int> enabledByMode;

    bool ParseField(const FieldDescriptor& field) override;
};

// What the run has given: abilities after level-ups, items, and the sum of what they do.
class ItemEffects {
public:
    static ItemEffects& get_Instance() { return Service<ItemEffects>(); }
    void SetUp() { DataTable<AbilityRow>::Load("abilities"); }

    std::vector<int> ownedIds;          // in order, once for each gain
    OrderedMap<int, OwnedItem> counts;  // by id

    // A volley.
    int frontShots = 1, diagonalShots = 0, sideShots = 0, backShots = 0;
    int projectileBonusA = 0, projectileBonusB = 0;
    struct ShotVariant {
        HitEffect effect;
        float chance = 0;
    };
    std::vector<ShotVariant> shotVariants;  // in the order of their gain
    float bonus3008 = 0;                    // bombs split: share of the damage of each piece
    int count3007 = 0;                      // further targets of hero 3
    float volleyBonus = 0;                  // share of the damage that a sweep deals

    // Added to the hero's numbers.
    float maxHpFactor = 1;
    int maxHpFlat = 0;
    int bonusDamageFlat = 0;
    int attackFlat = 0;
    float attackFactorBonus = 0;
    std::vector<float> damageFactors;
    int stackCount1013 = 0;  // of stronger third shots
    float attackIntervalCut = 0;
    float critChanceBonus = 0, critMultiplierBonus = 0;
    float expFactorBonus = 0;
    float stat24Bonus = 0;
    float damageReductionBonus = 0, reflectBonus = 0, dodgeBonus = 0;
    float lifesteal = 0;
    int bonus2018 = 0;  // speed
    int bonus12 = 0;    // directions of the shots that fly from a dead monster,
    int bonus1005 = 0;  // and from a landing
    int bonus21 = 0, bonus22 = 0;
    int bonus1020 = 0, bonus1021 = 0;  // damage of the squire's shield and sword
    int count501 = 0;                  // spare lives

    static bool HasItem(int id) { return get_Instance().counts.Find(id); }
    static float ValueOf(int id) { return DataTable<AbilityRow>::Need(id).value; }

    // Shots to all sides, along the board.
    struct Pattern {
        std::string prefab;
        int directions = 4;  // 2, 4 or 8; others mean 4
        DamageInfo damage;   // its source gives the speed
        int bounces = 0;
        Vec3 middle;
        float distance = 0;  // from the middle, where they start
    };
    static void FirePattern(const Pattern& pattern);  // shots/volley.cpp
};
