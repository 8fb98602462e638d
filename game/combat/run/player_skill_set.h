#pragma once

#include "engine/base/services.h"
#include "game/combat/units/hit_effect.h"

#include <map>

// A skill of a run: tables/skills.json.
struct SkillRow : ConfigRow {
    // A boon can be had once, a pact is cancelled by skill 115, a timed skill lasts for some rooms.
    enum Kind { Stacking, Boon, Pact, Timed };
    int kind = Stacking;
    int heroKind = 0;  // 0 for all
    StatusId statusKind = StatusId::None;
    int amount = 0;                              // whole numbers, and milliseconds
    float factor = 0, stackFactor = 0;           // shares; in thousandths in the table
    float hpFactor = 10;                         // share of the full health that it costs; in hundredths in the table
    int duration = 0;                            // rooms, of a timed one
    std::vector<int> enabledByMode{1, 1, 1, 1};  // from mode 0; 1: offered
    bool onlyListed = false;                     // comes only from a room's event that lists it
    std::vector<int> excludes;                   // abilities that nobody gets any more who has it
    std::vector<int> brings;                     // abilities that come with it

    bool ParseField(const FieldDescriptor& field) override;
};

// What the owned skills add up to.
struct SkillBonuses {
    float healBonus = 0;
    int maxHpFlat = 0;
    int attackFlat = 0;
    float attackFactor = 0;
    float attackIntervalCut = 0;
    float critChanceBonus = 0, critMultiplierBonus = 0;
    float reflectBonus = 0, dodgeBonus = 0, damageReductionBonus = 0;
    float moveSpeedBonus = 0;
    float missChance = 0;
    std::map<StatusId, float> statusFactors;  // 1 where there is none
};

// The hero's skills in this run. The count of a skill is how often it was taken, or the rooms or charges that are left.
// What they do is worked out together with the abilities: see ItemEffects.
class PlayerSkillSet : public SkillBonuses {
public:
    static PlayerSkillSet& get_Instance() { return Service<PlayerSkillSet>(); }
    void SetUp() { DataTable<SkillRow>::Load("skills"); }

    OrderedMap<int, int> skills;      // count by id
    OrderedMap<int, int> gainLevels;  // the room in which each timed one came, by id

    static bool Has(int id) { return get_Instance().skills.Find(id); }
    static float OwnedFactor(int id) { return Has(id) ? DataTable<SkillRow>::Need(id).factor : 0; }
    static bool HasPositive(int id);              // with a count left
    static bool Consume(int id, int amount = 1);  // false, and nothing is spent, when there is not that much
    static void NotifyChanged(int id);            // the icons listen

    static bool IsUseless(int id);  // it would bring the hero nothing as he is now, so nobody offers or sells it
    static bool Add(int id);        // false: skill 115 has cancelled it
    static void Remove(int id);
    static void TickTimedSkills();                                // a room of endless play begins
    static std::vector<int> RollChoices(int count, bool unique);  // at most this many
};
