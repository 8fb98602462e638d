#pragma once

#include "game/data/tables/data_table.h"
#include "game/progress/rewards.h"

// The tables of gear. assets/tables/equipment.py writes them and holds their rules of thumb.

enum class EquipSlot { Lantern = 1, Ring, Charm, Coat, Shield, Boots };
constexpr int slotCount = 6;
constexpr int bestQuality = 5;
constexpr int topTierLevel = 40;  // of the fifth tier; a tier is called by the player's level from which it drops

// What the main value of a piece raises. Each slot has its own. Flyers and walkers get their damage on top of the attack;
// the guards take something off each shot or touch.
enum class EquipType { None, Attack, WalkerDamage, FlyerDamage, Health, ShotGuard, TouchGuard };

// What an affix raises. The hero's statistics add a flat amount or a ratio, as the number of the stat has it.
enum class AffixStat {
    None,
    Attack,
    FlyerDamage,
    WalkerDamage,
    CritChance,
    CritDamage,
    Spare6,
    Poison,
    Frost,
    Burn,
    Lightning,
    Spare11,
    AttackSpeed,
    BossDamage,
    Health,
    Guard,
    ShotGuard,
    TouchGuard,
    Dodge,
    MoveSpeed,
    Experience,
    Coins,
    Reflect,
    BossGuard,
    LethalChance,
    HealthShare,
    AttackShare,
    DamageReduction,
    Spare28,
    LevelUpHeal,
    DodgeHeal,
    KillHeal,
    ShieldTime,
    ShieldPower,
    KillAttack,
    LowHealthCrit
};
constexpr int affixStatCount = 36;

struct EquipRow : ConfigRow {  // id = 100 * (tier - 1) + 10 * (quality - 1) + slot
    int tierLevel = 0;         // player's level from which the tier drops: 0, 10, 20 ...
    EquipSlot slot = EquipSlot::Lantern;
    EquipType type = EquipType::Attack;
    int quality = 1;  // 1 to 5
    int baseValue = 0;
};

struct AffixRow : ConfigRow {
    enum class Kind { Flat = 1, Ratio };

    int quality = 1;
    EquipType type = EquipType::None;  // none: for every type
    AffixStat stat = AffixStat::None;
    Kind valueKind = Kind::Flat;
    int minRoll = 0, maxRoll = 0;  // of a ratio, in thousandths
    float starGrowth = 0;          // added to the factor of the quality for each star
};

struct UpgradeCostRow : ConfigRow {  // id: the level that is reached
    int materials = 0;               // of the piece's slot
    int coins = 0;
};

struct StarRow : ConfigRow {  // id: the star that is reached
    int pieceCount = 1;       // equal pieces that it takes
    int coins = 0;
};

struct QualityRow : ConfigRow {  // id: 1 to 5
    static constexpr int needed = 5;

    float affixFactor = 1;                      // of what affixes add
    int baseMaxLevel = 10;                      // ten more for each star
    bool addsAffix = false;                     // pieces from this quality on have one affix more
    std::vector<int> materialRange, coinRange;  // least and most that salvage gives on top
    int gems = 10;                              // what a stranger asks for a piece
    std::string color;
};

struct ChestRow : ConfigRow {  // id: 1 to 4
    static constexpr int needed = 4;

    Rewards freeRewards, paidRewards;
    std::vector<int> prices = {2000};  // gems, by player level / 10; there is always one

    bool ParseField(const FieldDescriptor& field) override;
};

struct DropValue : WeightedEntry {
    int value = 0;
};

struct DropRow : ConfigRow {  // id: chapter. What gear its monsters drop, by mode
    std::vector<DropValue> dropQualities0, dropQualities2, dropQualities3;
    std::vector<DropValue> dropTierLevels0, dropTierLevels2, dropTierLevels3;
};
