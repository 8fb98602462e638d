#include "game/progress/heroes/upgrades.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/item_ids.h"

#include <algorithm>

void UpgradeTrack::Build() {
    levels.clear();
    bonuses.clear();
    for (int step = 1; step <= count; ++step)
        if (const UpgradeStepRow* row = DataTable<UpgradeStepRow>::Get(step)) {
            ++levels[row->kind];
            bonuses[row->kind] += row->value;
        }
}

int HeroUpgradeStore::GetLevel(int hero) {
    return std::clamp(Shortcuts::GetOrDefault(Service<HeroUpgradeStore>().upgradeLevels.Value(), hero), 0, maxLevel);
}

void HeroUpgradeStore::AddLevel(int hero, int levels) {
    auto& all = Service<HeroUpgradeStore>().upgradeLevels;
    all.Value()[hero] = std::min(GetLevel(hero) + levels, maxLevel);
    all.Save();
}

int HeroUpgradeStore::GetUpgradeCost(int level) {
    return DataTable<HeroUpgradeRow>::Get(std::min(level, maxLevel))->cost;
}

std::array<int, 3> HeroUpgradeStore::GetUpgradeBonuses(int hero) {
    const HeroRow& row = *DataTable<HeroRow>::Get(hero);
    const int level = GetLevel(hero);
    return {row.upgradeHealth * level, row.upgradeAttack * level, row.upgradeDamage * level};
}

bool HeroUpgradeStore::CanTrain(int hero) {
    const int level = GetLevel(hero);
    return GameDataManager::HasIdInList(hero) && level < maxLevel &&
           GameDataManager::GetItemCount(ItemIds::Meeple) >= GetUpgradeCost(level + 1);
}

bool HeroUpgradeStore::Train(int hero) {
    if (!CanTrain(hero)) return false;
    GameDataManager::ConsumeItem(ItemIds::Meeple, GetUpgradeCost(GetLevel(hero) + 1));
    AddLevel(hero, 1);
    DayCounterKeys::Add(Counter::HeroUpgrades);
    return true;
}
