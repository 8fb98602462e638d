#pragma once

#include "engine/base/services.h"
#include "game/combat/units/hit_effect.h"

#include <map>

// A skill of a run: tables/skills.json.
struct SkillRow : ConfigRow {
    int kind = 0;      // 1 unique, 2 a curse that skill 115 cancels, 3 lasts for some levels, else it stacks
    int heroKind = 0;  // 0 for all
    StatusId statusKind = StatusId::None;
    int amount = 0;
    float factor = 0, stackFactor = 0;  // stand in thousandths in the table,
    float hpFactor = 0;                 // and this one in hundredths
    int duration = 0;                   // levels, for kind 3
    std::vector<int> enabledByMode;     // from mode 0; 1: offered

    bool ParseField(const FieldDescriptor& field) override;
};

// The hero's skills in this run. The count of a skill is how often it was taken, or the levels or charges that are left.
class PlayerSkillSet {
public:
    static PlayerSkillSet& get_Instance() { return Service<PlayerSkillSet>(); }
    void SetUp() { DataTable<SkillRow>::Load("skills"); }

    OrderedMap<int, int> skills;  // count by id

    // Added to the hero's numbers.
    float healBonus = 0;
    int maxHpFlat = 0;
    int attackFlat = 0;
    float attackFactor = 0;
    float attackIntervalCut = 0;
    float critChanceBonus = 0, critMultiplierBonus = 0;
    float reflectBonus = 0, dodgeBonus = 0, damageReductionBonus = 0;
    float moveSpeedBonus = 0;
    float missChance = 0;
    std::map<StatusId, float> statusFactors;

    static bool Has(int id) { return get_Instance().skills.Find(id); }
    static bool HasPositive(int id);              // with a count left
    static bool Consume(int id, int amount = 1);  // false, and nothing is spent, when there is not that much
    static void NotifyChanged(int id);            // the icons listen
};
