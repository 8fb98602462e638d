#include "game/progress/equip_purchases.h"
#include "game/framework/event_bus.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/services/analytics.h"

#include <algorithm>

LevelPrice GetLevelPrice(const EquipItem& item) {
    const UpgradeCostRow* row = EquipData::GetUpgradeCost(item.level);
    if (!row) return {};
    const int tier = GameDataManager::get_Instance().playerLevel.Value().level / 10;
    return {static_cast<std::int64_t>((item.data->tierLevel * 0.1 / 10 + 1) * row->coins), row->materials + 2 * tier};
}

Purchase BuyLevel(EquipItem& item) {
    GameDataManager& player = GameDataManager::get_Instance();
    if (item.level >= item.GetMaxLevel() || !EquipData::GetUpgradeCost(item.level)) return Purchase::AtLimit;
    const LevelPrice price = GetLevelPrice(item);
    const EquipSlot slot = item.data->slot;
    if (EquipData::GetMaterialCount(slot) < price.materials) return Purchase::NoMaterial;
    if (!player.AddCoins(-price.coins, false)) return Purchase::NoCoins;
    player.ConsumeItem(EquipData::MaterialItem(slot), price.materials);
    DayCounterKeys::Add(Counter::CoinUpgrades);
    const int count = GameDataManager::Count(player.levelUpsBySlot, static_cast<int>(slot));
    Analytics::LogEvent("gear_level_bought", static_cast<int>(slot), count);
    EquipData::LevelUp(item);
    return Purchase::Done;
}

Purchase BuyReroll(EquipItem& item, std::size_t affix) {
    constexpr int rerollMaterial = 8;
    GameDataManager& player = GameDataManager::get_Instance();
    if (affix >= item.affixes.size()) return Purchase::NotPossible;
    if (player.GetItemCount(rerollMaterial) < item.GetRerollPrice()) return Purchase::NoMaterial;
    player.ConsumeItem(rerollMaterial, item.GetRerollPrice());
    DayCounterKeys::Add(Counter::ItemUpgrades);
    EquipData::RerollAffix(item, affix);
    return Purchase::Done;
}

Purchase BuyStar(EquipItem& item, const EquipData::Items& consumed) {
    const StarRow* star = EquipData::GetStarRow(item.stars);
    if (!star) return Purchase::AtLimit;
    const bool fits = item.data->quality == 5 && std::ssize(consumed) == star->pieceCount &&
                      EquipData::AreThere(consumed) && std::ranges::all_of(consumed, [&](const Ref<EquipItem>& each) {
                          return each.Get() != &item && !each->locked && each->data == item.data;
                      });
    if (!fits) return Purchase::NotPossible;
    if (!GameDataManager::get_Instance().AddCoins(-star->coins, false)) return Purchase::NoCoins;
    EquipData::Salvage(consumed, false);
    EquipData::StarUp(item, consumed);
    return Purchase::Done;
}

Merged MergeSets(const std::vector<EquipData::Items>& sets) {
    GameDataManager& player = GameDataManager::get_Instance();
    Merged all;
    for (const EquipData::Items& each : sets) {
        if (!EquipData::CanMerge(each)) continue;
        // The first piece lives on in the new one; what was paid for the others comes back.
        for (const RewardEntry& refund : EquipData::Salvage({each[1], each[2]}, false)) all.refunds.push_back(refund);
        EquipItem& made = *EquipData::get_Instance().Merge(each);
        GameDataManager::Count(player.mergesByQuality, made.data->quality);
        all.made.push_back(made);
    }
    EventBus::Send(Events::equipmentChanged);
    return all;
}

Rewards SalvageItems(const EquipData::Items& items) {
    if (!EquipData::AreThere(items)) return {};
    EquipData::Items open = items;
    std::erase_if(open, [](const Ref<EquipItem>& each) { return each->locked; });
    const Rewards paid = EquipData::Salvage(open, true);
    EquipData::RemoveItems(open);
    return paid;
}
