#include "game/progress/shop/shop_chests.h"
#include "game/data/player/counter_store.h"
#include "game/data/player/regen_resource.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/reward_grant.h"
#include "game/services/analytics.h"

#include <algorithm>
#include <limits>

namespace {
struct ShopChests {
    SavedValue<bool> begun{"shop_chests_seen"};
    SavedDictionary<int, int> opened{"shop_chests_opened"};  // by kind, of all time
};
}

static int Number(ChestKind kind) { return static_cast<int>(kind); }
static std::string KeyOf(ChestKind kind) { return fmt::format("shop_chest_{}", Number(kind)); }
static const FreeChestRow& FreeRow(ChestKind kind) { return DataTable<FreeChestRow>::Need(Number(kind)); }

static RegenResource& TimerOf(ChestKind kind) {
    return RegenResourceRegistry::GetOrCreate(
        {.id = KeyOf(kind), .max = 1, .intervalSeconds = static_cast<double>(FreeRow(kind).wait)});
}

int GetChestPrice(ChestKind kind) {
    const std::vector<int>& prices = DataTable<ChestRow>::Need(Number(kind)).prices;
    const auto tier = static_cast<std::size_t>(GameDataManager::GetPlayerLevel() / 10);
    return prices.at(std::min(tier, prices.size() - 1));
}

int FreeOpensLeft(ChestKind kind) {
    if (kind == ChestKind::TenRoyal) return 0;
    const int perDay = FreeRow(kind).perDay;
    return perDay == 0 ? std::numeric_limits<int>::max() : perDay - CounterStore::Get(KeyOf(kind));
}

int GetChestWait(ChestKind kind) {
    if (FreeOpensLeft(kind) <= 0) return CounterStore::SecondsUntilNextDay() + 1;
    RegenResource& timer = TimerOf(kind);
    return timer.IsFull() ? 0 : timer.RemainingSeconds() + 1;
}

void CountChests(ChestKind kind, int number) {
    const int count = kind == ChestKind::TenRoyal ? 10 * number : number;
    DayCounterKeys::Add(Counter::BoxesOpened, count);
    if (kind == ChestKind::Plum) DayCounterKeys::Add(Counter::BoxesKind1, count);
    if (kind >= ChestKind::Royal) DayCounterKeys::Add(Counter::BoxesKind2, count);
}

static Rewards Give(ChestKind kind, const Rewards& found) {
    CountChests(kind, 1);
    const int opened = GameDataManager::Count(OnDemand<ShopChests>().opened, Number(kind));
    Analytics::LogEvent("shop_chest", Number(kind), opened);
    if (kind == ChestKind::TenRoyal) Analytics::LogProgressEvent("ten_chests");
    return GrantRewards(found);
}

// These two open a chest before anything is taken for it, since newer data may have one that is empty.
Rewards GrantFreeOpen(ChestKind kind) {
    if (GetChestWait(kind) > 0) return {};
    const Rewards found = EquipData::OpenChest(Number(kind), true);
    if (FreeOpensLeft(kind) > 1) TimerOf(kind).TrySpend(1);  // after the last one of a day, the next comes tomorrow
    CounterStore::Add(KeyOf(kind), 1);
    return Give(kind, found);
}

std::optional<Rewards> OpenChest(ChestKind kind) {
    const int price = GetChestPrice(kind);
    if (kind == ChestKind::Oak || GameDataManager::GetGems() < price) return {};
    const Rewards found = EquipData::OpenChest(Number(kind), false);
    BuyProduct({RewardEntry::Of(ItemIds::Gems, price)});
    return Give(kind, found);
}

void BeginChestTimers() {
    SavedValue<bool>& begun = OnDemand<ShopChests>().begun;
    if (begun) return;
    begun = true;
    for (const ChestKind kind : {ChestKind::Plum, ChestKind::Royal}) {
        TimerOf(kind).Drain();
        TimerOf(kind).SkipTime(static_cast<float>(FreeRow(kind).wait - FreeRow(kind).firstWait));
    }
}

// The better chests count only once the player has seen them.
bool IsAnyChestReady() {
    if (GetChestWait(ChestKind::Oak) == 0) return true;
    return OnDemand<ShopChests>().begun && (GetChestWait(ChestKind::Plum) == 0 || GetChestWait(ChestKind::Royal) == 0);
}
