#include "game/progress/gifts.h"
#include "game/data/player/counter_store.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/progress/reward_grant.h"
#include "game/services/analytics.h"

#include <algorithm>

static constexpr int daysPerWeek = 7;

SignInDay GetSignInDay() {
    const int next = CounterStore::NextDayIndex(Counters::signIn);
    const int total = CounterStore::DaysRecorded(Counters::signIn);
    const int today = std::max(next > 0 ? next : total, 1);  // its number among all days
    return {(today - 1) % daysPerWeek + 1, today <= daysPerWeek, next == 0, total};
}

const SignInRow& GetDayGift(int number, bool isFirstWeek) {
    return DataTable<SignInRow>::Need(isFirstWeek ? number : daysPerWeek + number);
}

Rewards ClaimDay() {
    const SignInDay day = GetSignInDay();
    if (day.isTaken) return {};
    return TakeGift(GetDayGift(day.number, day.isFirstWeek).rewards, [&] {
        CounterStore::RecordDay(Counters::signIn);
        if (day.number == daysPerWeek) SaveStore::Save("week_finished", true);
        Analytics::LogEvent("sign_in", day.number);
    });
}

static std::string FreeGiftKey(int id) { return fmt::format("free_gift_{}", id); }

bool IsFreeGiftTaken(int id) { return CounterStore::Get(FreeGiftKey(id)) > 0; }

int CountFreeGifts() {
    int count = 0;
    for (const auto& [id, row] : DataTable<FreeGiftRow>::get_Rows()) count += !IsFreeGiftTaken(id);
    return count;
}

Rewards ClaimFreeGift(int id) {
    const FreeGiftRow* gift = DataTable<FreeGiftRow>::Get(id);
    if (!gift || IsFreeGiftTaken(id)) return {};
    return TakeGift(gift->rewards, [&] {
        CounterStore::Add(FreeGiftKey(id), 1);
        DayCounterKeys::Add(Counter::FreeRewardClaims);
        Analytics::LogEvent("free_gift", id, DayCounterKeys::Add(Counter::FreeRewardGrants));
    });
}

Rewards GetLevelRewards(const PlayerLevelRow& level) {
    const auto pay = [](int item, int count) { return Rewards{RewardEntry::Of(item, count)}; };
    const auto [kind, value] = level.reward;
    switch (kind) {
        using enum RecordRewardKind;
        case Coins: return pay(ItemIds::Coins, value);
        case Gems: return pay(ItemIds::Gems, value);
        case LampOil: return pay(ItemIds::LampOil, value);
        case Thread: return pay(ItemIds::Thread, value);
        case Bead: return pay(ItemIds::Bead, value);
        case Felt: return pay(ItemIds::Felt, value);
        case Ticket: return pay(ItemIds::Ticket, value);
        case Hero:
            if (GameDataManager::HasIdInList(value)) return pay(ItemIds::Gems, GameDataManager::GetRecordPrice(value));
            return {};
        default: return {};
    }
}

static void Open(LevelReward reward) {
    const auto [kind, value] = reward;
    using enum RecordRewardKind;
    if (kind == StartAbility) GameDataManager::SetFlag(Opened::StartAbility);
    if (kind == Stranger) GameDataManager::SetFlag(Opened::Stranger);
    if (kind == UpgradesTab) GameDataManager::SetFlag(Opened::UpgradesTab);
    if (kind == Ability) GameDataManager::UnlockItem(value);
    if (kind == Hero) GameDataManager::UnlockRecord(value);
}

Rewards ClaimLevel(int level) {
    LevelRewardRecord* record = TableRegistry<LevelRewardRecord>::Get(level);
    if (!record || record->state != LevelRewardRecord::Reached || record->data->reward.kind == RecordRewardKind::None)
        return {};
    const Rewards rewards = GetLevelRewards(*record->data);  // before a hero joins
    Open(record->data->reward);
    record->state = LevelRewardRecord::Claimed;
    record->Save();
    return GrantRewards(rewards);
}

Rewards ClaimMilestone(int id, GameMode mode) {
    MilestoneRecord* record = ConfigTableLoader::GetMilestone(id, mode);
    if (!record || record->state != MilestoneRecord::Reached) return {};
    return TakeGift(record->data->GetRewards(mode), [&] {
        record->state = MilestoneRecord::Claimed;
        record->Save();
    });
}

int CountMeeples(const ConfigRegistryEntry& finish) {
    const LevelRow* chapter = DataTable<LevelRow>::Get(finish.level);
    return chapter ? ForMode(chapter->meeples, finish.mode) : 0;
}

int CountReplayMeeples(GameMode mode, int chapter, int hero) {
    if (ConfigTableLoader::HasEntry(mode, chapter, hero)) return 0;
    return CountMeeples({.entryId = hero, .mode = mode, .level = chapter});
}

Rewards ClaimFinish(const ConfigRegistryEntry& finish) {
    if (!ConfigTableLoader::MarkEntryDone(finish)) return {};
    return GrantRewards({RewardEntry::Of(ItemIds::Meeple, CountMeeples(finish))});
}
