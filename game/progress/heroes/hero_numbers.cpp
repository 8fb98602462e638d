#include "game/progress/heroes/hero_numbers.h"
#include "engine/base/rounding.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"

float BoughtBonus(const HeroRow& hero, UpgradeKind kind) {
    const auto& bought = GameDataManager::get_Instance().chapterData.Value().bonuses;
    const auto found = bought.find(kind);
    const auto index = static_cast<std::size_t>(kind) - 1;  // newer data may have a shorter list
    return found == bought.end() || index >= hero.growth.size() ? 0 : hero.growth[index] * found->second;
}

HeroNumbers HeroNumbers::Own(int hero) {
    const HeroRow& row = DataTable<HeroRow>::Need(hero);
    const auto bought = [&row](UpgradeKind kind) { return static_cast<int>(BoughtBonus(row, kind)); };
    return {.health = row.hp + bought(UpgradeKind::Health),
            .attack = static_cast<int>(row.attack) + bought(UpgradeKind::Attack),
            .guard = bought(UpgradeKind::BonusDamage)};
}

HeroNumbers HeroNumbers::Of(int hero) {
    auto worn = EquipData::GetMainTotals();
    const auto affixes = EquipData::GetAffixTotals();
    const auto affix = [&affixes](AffixStat stat) { return affixes[static_cast<std::size_t>(stat)]; };
    HeroNumbers all = Own(hero);
    all.health += worn[EquipType::Health].value + affix(AffixStat::Health).value;
    all.attack += worn[EquipType::Attack].value + affix(AffixStat::Attack).value;
    all.health += RoundToInt(affix(AffixStat::HealthShare).ratio * all.health);
    all.attack += RoundToInt(affix(AffixStat::AttackShare).ratio * all.attack);

    const auto [health, attack, guard] = HeroUpgradeStore::GetUpgradeBonuses(hero);
    return {all.health + health, all.attack + attack, all.guard + affix(AffixStat::Guard).value + guard};
}
