#include "game/progress/gear/equip_purchases.h"
#include "game/data/program/app_config.h"
#include "game/framework/event_bus.h"
#include "game/framework/trusted_clock.h"
#include "game/online/switches/date_text.h"
#include "game/online/switches/names.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/progress/reward_grant.h"
#include "game/run/game_root.h"
#include "game/services/analytics.h"

#include <algorithm>

LevelPrice GetLevelPrice(const EquipItem& item) {
    const UpgradeCostRow* row = EquipData::GetUpgradeCost(item.level);
    if (!row) return {};
    const int tier = GameDataManager::GetPlayerLevel() / 10;
    return {static_cast<std::int64_t>((item.data->tierLevel * 0.1 / 10 + 1) * row->coins), row->materials + 2 * tier};
}

bool CanBuyLevel(const EquipItem& item) {
    const LevelPrice price = GetLevelPrice(item);
    return item.level < item.GetMaxLevel() && EquipData::GetUpgradeCost(item.level) &&
           GameDataManager::GetCoins() >= price.coins &&
           EquipData::GetMaterialCount(item.data->slot) >= price.materials;
}

bool CanAddStar(const EquipItem& item) {
    const StarRow* star = item.data->quality == bestQuality ? EquipData::GetStarRow(item.stars) : nullptr;
    const int itself = item.locked ? 0 : 1;
    return star && EquipData::CountMatching(*item.data) - itself >= star->pieceCount;
}

bool CanImproveWorn(EquipSlot slot) {
    const EquipItem* worn = EquipData::GetWorn(slot);
    return worn && (CanBuyLevel(*worn) || CanAddStar(*worn));
}

Purchase BuyLevel(EquipItem& item) {
    if (item.level >= item.GetMaxLevel() || !EquipData::GetUpgradeCost(item.level)) return Purchase::AtLimit;
    const LevelPrice price = GetLevelPrice(item);
    const EquipSlot slot = item.data->slot;
    if (EquipData::GetMaterialCount(slot) < price.materials) return Purchase::NoMaterial;
    if (!GameDataManager::AddCoins(-price.coins, false)) return Purchase::NoCoins;
    GameDataManager::ConsumeItem(EquipData::MaterialItem(slot), price.materials);
    DayCounterKeys::Add(Counter::CoinUpgrades);
    auto& levelUps = GameDataManager::get_Instance().levelUpsBySlot;
    Analytics::LogEvent("gear_level_bought", static_cast<int>(slot),
                        GameDataManager::Count(levelUps, static_cast<int>(slot)));
    EquipData::LevelUp(item);
    return Purchase::Done;
}

Purchase BuyReroll(EquipItem& item, std::size_t affix) {
    if (affix >= item.affixes.size()) return Purchase::NotPossible;
    const int price = item.GetRerollPrice();
    if (GameDataManager::GetItemCount(ItemIds::Die) < price) return Purchase::NoMaterial;
    GameDataManager::ConsumeItem(ItemIds::Die, price);
    DayCounterKeys::Add(Counter::ItemUpgrades);
    EquipData::RerollAffix(item, affix);
    return Purchase::Done;
}

static bool AreOpenAndEqual(const EquipData::Items& items, const EquipRow* row) {
    return EquipData::AreThere(items) &&
           std::ranges::all_of(items, [&](const Ref<EquipItem>& each) { return !each->locked && each->data == row; });
}

StarBought BuyStar(EquipItem& item, const EquipData::Items& consumed) {
    const StarRow* star = EquipData::GetStarRow(item.stars);
    if (!star) return {Purchase::AtLimit};
    if (item.data->quality != bestQuality || std::ssize(consumed) != star->pieceCount ||
        !AreOpenAndEqual(consumed, item.data) || std::ranges::count(consumed, Ref(item)))
        return {Purchase::NotPossible};
    const Rewards refunds = EquipData::Salvage(consumed, false);
    if (!HasRoomFor(refunds)) return {Purchase::NotPossible};
    if (!GameDataManager::AddCoins(-star->coins, false)) return {Purchase::NoCoins};
    EquipData::StarUp(item, consumed);
    return {Purchase::Done, GrantRewards(refunds)};
}

TierPrice GetTierPrice(const EquipItem& item) {
    constexpr int usual = 400;
    std::string setting = GameRoot::GetConditionText(Switches::tierPrice);
    if (setting.empty()) setting = AppConfigJson::Get("settings").Get("tierPrice").ToStringValue();
    auto prices = Shortcuts::Parse<std::vector<int>>(setting);  // "full|reduced"
    if (prices.size() != 2 || std::ranges::min(prices) < 0) prices = {usual, usual};
    const std::int64_t factor = item.stars + 1;
    return {factor * prices[0], factor * prices[1]};
}

TierEvent GetTierEvent() {
    const std::string window = GameRoot::GetConditionText(Switches::tierEvent);
    if (window.empty()) return {};
    auto dates = Shortcuts::Parse<std::vector<std::string>>(window);  // "start|end"
    std::erase(dates, "");
    if (dates.size() != 2) return {.isOn = false};
    const auto start = ParseDate(dates[0]), end = ParseDate(dates[1]);
    if (!start || !end) return {};
    const std::int64_t now = TrustedClock::NowUnixSeconds();
    return {.isOn = *start <= now && now < *end, .secondsLeft = *end - now};
}

Purchase BuyTier(EquipItem& item) {
    if (item.data->quality != bestQuality) return Purchase::NotPossible;
    if (!EquipData::GetNextTier(*item.data)) return Purchase::AtLimit;
    if (!GameDataManager::AddGems(-GetTierPrice(item).now, false)) return Purchase::NoGems;
    EquipData::RaiseTier(item);
    return Purchase::Done;
}

// One entry for each kind, however many pieces gave some of it.
static void Add(Rewards& sum, const Rewards& more) {
    for (const RewardEntry& each : more) {
        const auto same = std::ranges::find_if(
            sum, [&](const RewardEntry& known) { return known.kind == each.kind && known.id == each.id; });
        if (same == sum.end()) sum.push_back(each);
        else same->count += each.count;
    }
}

Merged MergeSets(const std::vector<EquipData::Items>& sets) {
    Merged all;
    for (const EquipData::Items& each : sets) {
        if (!EquipData::CanMerge(each) || !AreOpenAndEqual(each, each[0]->data)) continue;
        const Rewards refunds = EquipData::Salvage({each[1], each[2]}, false);
        EquipItem* made = HasRoomFor(refunds) ? EquipData::Merge(each) : nullptr;
        if (!made) continue;
        const int quality = made->data->quality;
        auto& merges = GameDataManager::get_Instance().mergesByQuality;
        Analytics::LogEvent("gear_merges_by_quality", quality, GameDataManager::Count(merges, quality));
        all.made.push_back(made);
        Add(all.refunds, refunds);
    }
    all.refunds = GrantRewards(all.refunds);
    EventBus::Send(Events::equipmentChanged);
    return all;
}

Rewards SalvageItems(const EquipData::Items& items) {
    if (!EquipData::AreThere(items)) return {};
    EquipData::Items open = items;
    std::erase_if(open, [](const Ref<EquipItem>& each) { return each->locked; });
    const Rewards gain = EquipData::Salvage(open, true);
    if (!HasRoomFor(gain)) return {};
    for (const auto& each : open) {
        const int total = DayCounterKeys::Add(Counter::Salvages);
        Analytics::LogEvent("gear_salvage", static_cast<int>(each->data->type), each->data->quality, total);
    }
    EquipData::RemoveItems(open);
    return GrantRewards(gain);
}
