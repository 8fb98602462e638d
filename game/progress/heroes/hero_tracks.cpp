#include "game/progress/heroes/hero_tracks.h"
#include "game/data/player/counter_store.h"
#include "game/data/program/app_config.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/reward_grant.h"

#include <algorithm>

// Counted by the day.
static constexpr auto dailyTaskDone = "endless_runs_ended", dailyBonusClaimed = "endless_gems_taken";

using Tiers = TableRegistry<TierRecord>;

void HeroTrackManager::SetUp() {
    DataTable<TierRow>::Load("hero_tracks");
    Tiers::LoadAll();
    const int season = AppConfigJson::Get("season").ToInt();
    if (savedSeason >= season) return;
    ResetSeason();
    savedSeason = season;  // last, so that a reset that was cut short is done again
}

void HeroTrackManager::ResetSeason() {
    auto& points = GameDataManager::get_Instance().heroTrackPoints;
    for (auto& [hero, room] : points.Value()) room = 0;
    points.Save();
    for (const auto& [key, tier] : Tiers::get_Records()) {
        if (tier->claimedHeroes.empty()) continue;
        tier->claimedHeroes.clear();
        tier->Save();
    }
    for (const char* each : {dailyTaskDone, dailyBonusClaimed}) CounterStore::ResetToday(each);
}

bool HeroTrackManager::IsUnlocked() { return ConfigTableLoader::IsModeOpen(GameMode::Endless); }

bool HeroTrackManager::GetNewContentFlag() { return IsUnlocked() && Service<HeroTrackManager>().newContentFlag; }

bool HeroTrackManager::ConsumeNewContentFlag() {
    const bool isNew = GetNewContentFlag();
    if (isNew) Service<HeroTrackManager>().newContentFlag = false;
    return isNew;
}

int HeroTrackManager::GetPoints(int hero) {
    return Shortcuts::GetOrDefault(GameDataManager::get_Instance().heroTrackPoints.Value(), hero);
}

// Null when this step has nothing for him.
static const RewardEntry* RewardFor(int hero, const TierRow& row) {
    const auto index = static_cast<std::size_t>(hero - 1);
    const RewardEntry* reward = index < row.rewards.size() ? &row.rewards[index] : nullptr;
    return reward && reward->kind != RewardKind::None ? reward : nullptr;
}

HeroTrackManager::Slot HeroTrackManager::GetSlotState(int hero, int tier) {
    const TierRecord* record = Tiers::Get(tier);
    if (!GameDataManager::HasIdInList(hero)) return Locked;
    if (!record || !RewardFor(hero, *record->data)) return Nothing;
    if (std::ranges::count(record->claimedHeroes, hero)) return Claimed;
    return GetPoints(hero) >= record->data->threshold ? Claimable : Locked;
}

int HeroTrackManager::NextThreshold(int hero) {
    for (const auto& [id, row] : DataTable<TierRow>::get_Rows())
        if (row.threshold > GetPoints(hero) && RewardFor(hero, row)) return row.threshold;
    return -1;
}

Rewards HeroTrackManager::ClaimTier(int hero, int tier) {
    if (GetSlotState(hero, tier) != Claimable) return {};
    TierRecord& record = *Tiers::Get(tier);
    const auto note = [&] {
        record.claimedHeroes.push_back(hero);
        record.Save();
    };
    return TakeGift({*RewardFor(hero, *record.data)}, note, true);
}

void HeroTrackManager::CountRun() { CounterStore::Add(dailyTaskDone, 1); }

HeroTrackManager::Daily HeroTrackManager::GetDailyState() {
    if (CounterStore::Get(dailyBonusClaimed) > 0) return Daily::Claimed;
    return CounterStore::Get(dailyTaskDone) > 0 ? Daily::Claimable : Daily::Waits;
}

bool HeroTrackManager::ClaimDailyGems() {
    if (GetDailyState() != Daily::Claimable) return false;
    CounterStore::Add(dailyBonusClaimed, 1);
    return GameDataManager::AddGems(dailyGems, true);
}

int HeroTrackManager::CountClaimable() {
    int count = GetDailyState() == Daily::Claimable;
    for (const auto& [tier, row] : DataTable<TierRow>::get_Rows())
        for (int hero = 1; hero <= heroCount; ++hero) count += GetSlotState(hero, tier) == Claimable;
    return count;
}
