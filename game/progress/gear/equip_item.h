#pragma once

#include "game/data/player/registry.h"
#include "game/progress/gear/equip_rows.h"

// An extra stat of a piece, rolled once.
struct EquipAffix {
    int rowId = 0;
    int value = 0;    // of an AffixRow::Kind::Flat
    float ratio = 0;  // of an AffixRow::Kind::Ratio

    const AffixRow& Row() const { return *DataTable<AffixRow>::Get(rowId); }
};

// A piece of gear that the player owns.
struct EquipItem : RegistryRecord<EquipRow> {
    static constexpr int mostStars = 7, highestLevel = 100;

    int level = 1;  // to change it: SetLevel
    int stars = 0;
    int value = 0;          // what it adds to its type
    bool locked = false;    // kept out of merges and salvage
    bool equipped = false;  // follows from EquipData
    std::vector<EquipAffix> affixes;
    std::vector<EquipAffix> unknownAffixes;  // the table has no row for them today; they wait until it does
    int rerollCount = 0;

    void SetLevel(int level);
    void SortAffixes();  // into the two lists above
    int GetMaxLevel() const;
    int GetNextLevelGain() const;  // -1 at the highest level
    int GetRerollPrice() const;    // dice

    // What an affix adds now, or with so many more stars.
    int GetAffixValue(const EquipAffix& affix, int moreStars = 0) const;
    float GetAffixRatio(const EquipAffix& affix, int moreStars = 0) const;
};

// The totals of one stat.
struct StatBonus {
    float ratio = 0;
    int value = 0;
};
