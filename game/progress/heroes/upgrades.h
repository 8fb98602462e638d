#pragma once

#include "game/data/tables/data_table.h"
#include "game/save/saved_value.h"

#include <array>
#include <map>

// Two ways to grow that last: steps that the player buys for all heroes, and levels of a single hero.

enum class UpgradeKind { Health = 1, Attack, AttackInterval, LevelUpHeal, BonusDamage = 7 };

struct UpgradeStepRow : ConfigRow {  // id: number of the step
    int price = 0;                   // coins
    UpgradeKind kind = UpgradeKind::Health;
    int value = 0;
};

struct UpgradeTrack {
    int count = 0;                       // of bought steps
    std::map<UpgradeKind, int> levels;   // steps by kind; follows from count
    std::map<UpgradeKind, int> bonuses;  // summed values of those steps, by kind

    void Build();
    const UpgradeStepRow* GetNext() const { return DataTable<UpgradeStepRow>::Get(count + 1); }  // null: all bought
};

struct HeroUpgradeRow : ConfigRow {  // id: level, 1 to 100
    static constexpr int needed = 100;

    int cost = 0;  // meeples
};

// The training of each hero.
class HeroUpgradeStore {
public:
    static constexpr int maxLevel = 100;

    static int GetLevel(int hero);
    static void AddLevel(int hero, int levels);
    static int GetUpgradeCost(int level);
    static std::array<int, 3> GetUpgradeBonuses(int hero);  // health, attack, damage
    static bool CanTrain(int hero);
    static bool Train(int hero);  // one level for meeples; false when he cannot

private:
    SavedDictionary<int, int> upgradeLevels{"hero_upgrades"};
};
