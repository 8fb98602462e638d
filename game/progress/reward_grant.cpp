#include "game/progress/reward_grant.h"
#include "game/framework/event_bus.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/names.h"
#include "game/progress/shop/shop_chests.h"
#include "game/run/game_root.h"
#include "game/services/ads/remote_config.h"
#include "game/services/analytics.h"
#include "game/services/names.h"

#include <algorithm>

// A mistake in a list gives nothing at all, rather than a part.
static void Check(const Rewards& rewards) {
    constexpr int mostPieces = 1000;
    for (const RewardEntry& each : rewards) {
        const bool isGear = each.kind == RewardKind::Equipment || each.kind == RewardKind::EquipmentCode;
        if (each.count < 0 || (isGear && each.count > mostPieces))
            throw std::invalid_argument(
                fmt::format("no reward: {} of kind {}, id {}", each.count, static_cast<int>(each.kind), each.id));
    }
}

static bool GiveItem(int item, int count, bool showEffect) {
    if (item != ItemIds::Energy)
        return DataTable<ItemRow>::Get(item) && GameDataManager::AddItem(item, count, showEffect);
    GameDataManager::AddRegenResource(count, showEffect);
    return true;
}

int HeroOf(const RewardEntry& reward) {
    constexpr int heroes[] = {HeroId::Squire, HeroId::Lamplighter, HeroId::Stargazer, HeroId::Jester};
    const int index = reward.kind == RewardKind::Privilege ? reward.id - 111 : -1;
    return index >= 0 && index < std::ssize(heroes) ? heroes[index] : 0;
}

constexpr int noAds = 116;  // privilege

static bool IsUnknown(const RewardEntry& reward) {
    const bool isPrivilege =
        HeroOf(reward) || reward.id == monthCard || reward.id == noAds || EquipData::BundleOf(reward);
    return reward.kind == RewardKind::None || (reward.kind == RewardKind::Privilege && !isPrivilege);
}

static bool GivePrivilege(const RewardEntry& reward) {
    const int hero = HeroOf(reward), id = reward.id;
    if (IsUnknown(reward)) return false;
    if (hero) {
        GameDataManager::UnlockRecord(hero);
        Analytics::LogEvent("hero_unlocked", hero);
    }
    if (id == monthCard) ActivityCalendar::MarkClaimed(ActivityCalendar::GetCard().days);
    if (id == noAds) RemoteConfig::SetAdsRemoved(false), DayCounterKeys::GiveAdsBonus();
    return true;
}

static bool Give(const RewardEntry& reward, bool showEffect) {  // false when there is no such thing
    switch (reward.kind) {
        case RewardKind::Item: return GiveItem(reward.id, reward.count, showEffect);
        case RewardKind::Coins: return GameDataManager::AddCoins(reward.count, showEffect);
        case RewardKind::Gems: return GameDataManager::AddGems(reward.count, showEffect);
        case RewardKind::Special: GameDataManager::ClaimKind(reward.id); return true;
        case RewardKind::Privilege: return GivePrivilege(reward);
        default: return false;
    }
}

static std::optional<EquipSpec> GearOf(const RewardEntry& reward) {
    const int id = reward.id;
    if (reward.kind == RewardKind::EquipmentCode)  // also of a tier that is still to come: it brings the highest one
        return EquipSpec{id % 10, id % 100 / 10 + 1, id / 100 * 10};
    const EquipRow* row = reward.kind == RewardKind::Equipment ? DataTable<EquipRow>::Get(id) : nullptr;
    if (!row) return {};
    return EquipSpec{static_cast<int>(row->type), row->quality, row->tierLevel};
}

Rewards GrantGear(const std::vector<EquipSpec>& pieces) {
    Rewards given;
    for (const auto& piece : EquipData::AddItemsFromSpecs(pieces))
        given.push_back({{}, RewardKind::Equipment, piece->data->id, 1, piece});
    return given;
}

Rewards GrantRewards(const Rewards& rewards, bool showEffect) {
    Check(rewards);
    for (const RewardEntry& each : rewards)
        if (each.kind == RewardKind::Chest) CountChests(ChestKind(each.id), each.count);
    Rewards given;
    for (const RewardEntry& each : EquipData::ExpandRewards(rewards)) {
        if (const auto gear = GearOf(each))
            std::ranges::copy(GrantGear(std::vector(each.count, *gear)), std::back_inserter(given));
        else if (Give(each, showEffect)) given.push_back(each);
    }
    EventBus::Send(Events::rewardsChanged);
    EventBus::Send(Events::uploadWanted);
    return given;
}

Rewards TakeGift(const Rewards& gift, const std::function<void()>& note, bool showEffect) {
    if (gift.empty() || std::ranges::any_of(gift, IsUnknown)) return {};
    note();
    return GrantRewards(gift, showEffect);
}

static bool HasRoom(const RewardEntry& reward) {
    const std::int64_t more = reward.count;
    switch (reward.kind) {
        case RewardKind::Coins: return GameDataManager::GetCoins() + more <= GameDataManager::mostMoney;
        case RewardKind::Gems: return GameDataManager::GetGems() + more <= GameDataManager::mostMoney;
        case RewardKind::Item: return GameDataManager::GetItemCount(reward.id) + more <= GameDataManager::mostItems;
        default: return true;
    }
}
bool HasRoomFor(const Rewards& rewards) { return std::ranges::all_of(rewards, HasRoom); }

static bool Pay(const RewardEntry& price) {
    Check({price});
    if (GameRoot::get_Instance().debugMode) return true;
    switch (price.kind) {
        case RewardKind::None: return true;
        case RewardKind::Coins: return GameDataManager::AddCoins(-price.count, false);
        case RewardKind::Gems: return GameDataManager::AddGems(-price.count, false);
        case RewardKind::Item:
            return GameDataManager::GetItemCount(price.id) >= price.count &&
                   GameDataManager::ConsumeItem(price.id, price.count);
        default: throw std::invalid_argument("nobody can pay with this");
    }
}

bool IsOwned(const RewardEntry& reward) {
    if (reward.kind == RewardKind::Special)
        return std::ranges::count(GameDataManager::get_Instance().claimedIds.Value(), reward.id) > 0;
    if (const int hero = HeroOf(reward)) return GameDataManager::HasIdInList(hero);
    return reward.kind == RewardKind::Privilege && reward.id == noAds && RemoteConfig::get_AdsRemoved();
}

std::optional<Rewards> BuyProduct(const Product& product) {
    Check(product.contents);
    const auto isBarred = [](const RewardEntry& each) { return IsUnknown(each) || IsOwned(each); };
    if (std::ranges::any_of(product.contents, isBarred) || !HasRoomFor(product.contents) || !Pay(product.price))
        return {};
    return GrantRewards(product.contents);
}
