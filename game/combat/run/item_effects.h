#pragma once

#include "engine/base/services.h"
#include "game/combat/units/damage_info.h"
#include "game/data/player/game_progress.h"
#include "game/progress/heroes/abilities.h"

#include <optional>

// What the owned abilities add up to.
struct ItemBonuses {
    // A volley.
    int frontShots = 1, diagonalShots = 0, sideShots = 0, backShots = 0;
    int count2004 = 0;         // further volleys each time
    int projectileBonusA = 0;  // times that a shot bounces off walls
    int projectileBonusB = 0;  // times that it jumps to another monster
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
    int stackCount1013 = 0;            // of stronger third shots
    int bonus1020 = 0, bonus1021 = 0;  // attack of hero 1's shield, and of his sword
    float attackIntervalCut = 0;
    float critChanceBonus = 0, critMultiplierBonus = 0;
    float expFactorBonus = 0;
    float healBonus = 0;
    float stat24Bonus = 0;
    float damageReductionBonus = 0, reflectBonus = 0, dodgeBonus = 0;
    int attackRangeBonus = 0;
    int bonus2018 = 0;             // speed
    int bonus12 = 0;               // directions of the shots that fly from a dead monster
    int bonus1005 = 0;             // directions of the shots that fly from a landing
    int bonus21 = 0, bonus22 = 0;  // taken off each touch, and off each shot
    float roomFactor = 1;          // of a room's coins
    float gemDropChance = 0;       // from a boss room
};

// The abilities of a run: those after level-ups, and whatever else its rooms give. All that they do follows from what is
// owned: after each change it is worked out anew, for the hero who is there. So a loss, a new run and a restart need no
// rules of their own; most of what an ability does is one line in hero/gained_effects.cpp.
class ItemEffects : public ItemBonuses {
public:
    static ItemEffects& get_Instance() { return Service<ItemEffects>(); }

    std::vector<int> ownedIds;           // in order, once for each gain
    OrderedMap<int, OwnedItem> counts;   // by id
    std::vector<int> ListedIds() const;  // without the rewards of rooms, and of each element only its latest step

    static bool HasItem(int id) { return get_Instance().counts.Find(id); }
    static float ValueOf(int id) { return DataTable<AbilityRow>::Need(id).value; }
    static float OwnedValue(int id) { return HasItem(id) ? ValueOf(id) : 0; }

    static void Apply(int id, float amount = 0);      // a gain; the amount is that of GetModeBonus
    static void Remove(int id);                       // one copy
    static std::vector<int> RemoveRandom(int count);  // all, when there are fewer
    static void Rebuild();                            // after any other change of what is owned

    // How much a room's reward gives here and now; none: it is not for this mode.
    static std::optional<float> GetModeBonus(int id);

    // What the player may choose from, at most `count`. `unique`: each only once. `allow99`: those of special
    // rooms, too.
    static std::vector<int> RollChoices(int count, int heroKind, bool unique, int kindFilter = anyKind);
    static std::vector<int> FilterCandidates(const std::vector<int>& ids, int heroKind, bool allow99,
                                             int kindFilter = anyKind);
    static constexpr int anyKind = -1;        // for everybody and this hero
    static std::vector<int> FirstElements();  // the stargazer begins with one of them
    static int OfferCount();                  // cards of a choice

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

private:
    void Book(int id, float amount = 0);
    void Unbook(int id);
};
