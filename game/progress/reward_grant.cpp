#include "game/progress/reward_grant.h"
#include "game/data/player/counter_store.h"
#include "game/data/program/remote_config.h"
#include "game/framework/event_bus.h"
#include "game/progress/equip_data.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/services/analytics.h"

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

static int GrantEquipment(const EquipSpec& spec, int count) {  // returns the id of the last piece
    const EquipItem* last = EquipData::AddItemsFromSpecs(std::vector(count, spec));
    return last ? last->id : 0;
}

int PlayerItem(RewardItem item) {
    using enum RewardItem;
    static const std::map<RewardItem, int> numbers = {
        {LampOil, ItemIds::lampOil}, {Thread, ItemIds::thread}, {Bead, ItemIds::bead},     {Felt, ItemIds::felt},
        {Wick, ItemIds::wick},       {Ticket, ItemIds::ticket}, {Energy, ItemIds::energy}, {Die, ItemIds::die},
        {Plank, ItemIds::plank},     {Lace, ItemIds::lace},
    };
    const auto found = numbers.find(item);
    return found == numbers.end() ? 0 : found->second;
}

static void GrantItem(RewardItem reward, int count) {
    const int item = PlayerItem(reward);
    if (item == ItemIds::energy) GameDataManager::AddRegenResource(count, false);
    else if (item) GameDataManager::get_Instance().AddItem(item, count, false);
}

static void GrantPrivilege(int id) {
    constexpr int firstHero = 111, month = 115, noAds = 116;
    constexpr int heroes[] = {HeroId::Squire, HeroId::Lamplighter, HeroId::Stargazer, HeroId::Jester};
    if (id >= firstHero && id < month) {
        const int hero = heroes[id - firstHero];
        GameDataManager::UnlockRecord(hero);
        Analytics::LogEvent("hero_unlocked", hero);
        EventBus::Send(Events::rewardsChanged);
    }
    if (id == month) EventBus::Send(Events::giftMonthStarted, 30);
    if (id == noAds) RemoteConfig::SetAdsRemoved(true);
}

void GrantRewards(Rewards& rewards) {
    GameDataManager& player = GameDataManager::get_Instance();
    Check(rewards);
    for (RewardEntry& each : rewards) {
        switch (each.kind) {
            case RewardKind::Equipment:
                if (const EquipRow* row = DataTable<EquipRow>::Get(each.id))
                    each.id = GrantEquipment({static_cast<int>(row->type), row->quality, row->tierLevel}, each.count);
                break;
            case RewardKind::Item: GrantItem(RewardItem(each.id), each.count); break;
            case RewardKind::Coins: player.AddCoins(each.count, false); break;
            case RewardKind::Gems: player.AddGems(each.count, false); break;
            case RewardKind::Special: player.ClaimKind(each.id); break;
            case RewardKind::EquipmentCode:
                GrantEquipment({each.id % 10, each.id % 100 / 10 + 1, each.id / 100 * 10}, each.count);
                break;
            case RewardKind::Privilege: GrantPrivilege(each.id); break;
            case RewardKind::None: break;
        }
    }
    EventBus::Send(Events::uploadWanted);
}
