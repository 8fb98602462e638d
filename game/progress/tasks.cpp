#include "game/progress/tasks.h"
#include "game/data/player/counter_store.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/reward_grant.h"
#include "game/services/ads/remote_config.h"

#include <algorithm>

void Tasks::SetUp() {
    DataTable<DailyTaskRow>::Load("daily_tasks");
    DataTable<AchievementRow>::Load("achievements");
    DataTable<ActivityChestRow>::Load("activity_chests");
    DataTable<TaskRerollRow>::Load("task_rerolls");
}

Tasks::Daily& Tasks::Today() {
    Daily& daily = Service<Tasks>().daily.Today();
    if (daily.Value().Count() == 0) BuildDailyTasks(daily);
    return daily;
}

void Tasks::ResetDailyTasks() { BuildDailyTasks(Today()); }

int Tasks::CountRerollsLeft() {
    const auto all = static_cast<int>(DataTable<TaskRerollRow>::get_Rows().Count());
    return std::max(all - DayCounterKeys::GetToday(Counter::TaskRerolls), 0);
}

int Tasks::GetRerollPrice() {
    const TaskRerollRow* next = DataTable<TaskRerollRow>::Get(DayCounterKeys::GetToday(Counter::TaskRerolls) + 1);
    return next ? next->gems : 0;
}

// The reward of one may finish another.
static Rewards ClaimAllDaily() {
    Rewards all;
    std::size_t before = 0;
    do {
        before = all.size();
        for (const auto& [id, state] : Tasks::GetDailyTasks())
            std::ranges::copy(Tasks::ClaimDaily(id), std::back_inserter(all));
    } while (all.size() > before);
    return all;
}

std::optional<Rewards> Tasks::Reroll() {
    if (CountRerollsLeft() == 0 || !GameDataManager::AddGems(-GetRerollPrice(), false)) return {};
    DayCounterKeys::Add(Counter::TaskRerolls);
    const Rewards claimed = ClaimAllDaily();
    ResetDailyTasks();
    return claimed;
}

OrderedMap<int, DailyTaskState>& Tasks::GetDailyTasks() { return Today().Value(); }

int Tasks::GetDailyProgress(int id) {
    const DailyTaskState* state = GetDailyTasks().Find(id);
    const DailyTaskRow* row = DataTable<DailyTaskRow>::Get(id);
    if (!state || !row) return 0;
    if (row->counter == Counter::AdsWatched && RemoteConfig::get_AdsRemoved())
        return row->target;  // he sees none any more
    return std::min(DayCounterKeys::GetToday(row->counter) - state->baseline, row->target);
}

TaskStatus Tasks::GetDailyStatus(int id) {
    const DailyTaskState* state = GetDailyTasks().Find(id);
    const DailyTaskRow* row = DataTable<DailyTaskRow>::Get(id);
    if (state && state->claimed) return TaskStatus::Claimed;
    return state && row && GetDailyProgress(id) == row->target ? TaskStatus::Claimable : TaskStatus::InProgress;
}

static int CountChaptersDone() {
    int count = 0;
    for (const GameMode mode : chapterModes)
        for (const auto& [id, row] : DataTable<LevelRow>::get_Rows())
            count += ConfigTableLoader::GetLevel(id, mode)->state == LevelRecord::Completed;
    return count;
}

static bool WearsAtLeast(int quality, int tierLevel) {
    for (int slot = 1; slot <= slotCount; ++slot) {
        const EquipItem* item = EquipData::GetWorn(static_cast<EquipSlot>(slot));
        if (!item || item->data->quality < quality || item->data->tierLevel < tierLevel) return false;
    }
    return true;
}

static int Measured(const AchievementRow& row) {
    GameDataManager& player = GameDataManager::get_Instance();
    using Measure = AchievementRow::Measure;
    switch (row.measure) {
        case Measure::Total: return DayCounterKeys::GetTotal(row.counter);
        case Measure::PlayerLevel: return GameDataManager::GetPlayerLevel();
        case Measure::HeroesUnlocked: return static_cast<int>(GameDataManager::GetUnlockedRecordIds().size());
        case Measure::HeroUpgrades: return HeroUpgradeStore::GetLevel(row.argument);
        case Measure::UpgradeSteps: return player.chapterData.Value().count;
        case Measure::ChaptersDone: return CountChaptersDone();
        case Measure::HeroLevel5: return player.idLevels.Value()[row.argument].level >= 5;
        case Measure::SpecialReward: return std::ranges::count(player.claimedIds.Value(), row.argument) > 0;
        case Measure::WornQuality: return WearsAtLeast(row.argument, 0);
        case Measure::WornQualityTopTier: return WearsAtLeast(row.argument, topTierLevel);
    }
    return 0;
}

std::vector<const AchievementRow*> Tasks::GetAchievements() {
    std::vector<const AchievementRow*> current;
    const auto& stages = Service<Tasks>().stages.Value();
    for (const auto& [id, row] : DataTable<AchievementRow>::get_Rows()) {
        if (row.counter == Counter::AdsWatched && !RemoteConfig::AreVideosOn()) continue;
        if (const int* stage = stages.Find(row.group); row.stage == (stage ? *stage : 1)) current.push_back(&row);
    }
    return current;
}

int Tasks::GetAchievementProgress(const AchievementRow& row) {
    SavedSet<int>& reached = Service<Tasks>().reached;
    if (reached.Value().contains(row.id)) return row.target;
    const int progress = Measured(row);
    if (progress < row.target) return std::max(progress, 0);
    reached.Value().insert(row.id);
    reached.Save();
    return row.target;
}

TaskStatus Tasks::GetAchievementStatus(const AchievementRow& row) {
    const int* stage = Service<Tasks>().stages.Value().Find(row.group);
    if (stage && row.stage < *stage) return TaskStatus::Claimed;
    return GetAchievementProgress(row) == row.target ? TaskStatus::Claimable : TaskStatus::InProgress;
}

static std::string ChestKey(int chest) { return fmt::format("activity_chest_{}", chest); }

TaskStatus Tasks::GetChestStatus(int chest) {
    const ActivityChestRow* row = DataTable<ActivityChestRow>::Get(chest);
    if (CounterStore::Get(ChestKey(chest)) > 0) return TaskStatus::Claimed;
    const bool open = row && DayCounterKeys::GetToday(Counter::ActivityPoints) >= row->points;
    return open ? TaskStatus::Claimable : TaskStatus::InProgress;
}

Rewards Tasks::ClaimDaily(int id) {
    if (GetDailyStatus(id) != TaskStatus::Claimable) return {};
    const DailyTaskRow& row = *DataTable<DailyTaskRow>::Get(id);
    return TakeGift(row.rewards, [&] {
        Daily& tasks = Today();
        tasks.Value()[id].claimed = true;
        tasks.Save();
        DayCounterKeys::Add(Counter::ActivityPoints, row.points);
    });
}

Rewards Tasks::ClaimAchievement(int id) {
    const AchievementRow* row = DataTable<AchievementRow>::Get(id);
    if (!row || !std::ranges::count(GetAchievements(), row) || GetAchievementStatus(*row) != TaskStatus::Claimable)
        return {};
    return TakeGift(row->rewards, [&] {
        auto& stages = Service<Tasks>().stages;
        stages.Value()[row->group] = row->stage + 1;
        stages.Save();
    });
}

Rewards Tasks::ClaimChest(int chest) {
    if (GetChestStatus(chest) != TaskStatus::Claimable) return {};
    return TakeGift(DataTable<ActivityChestRow>::Get(chest)->rewards, [&] { CounterStore::Add(ChestKey(chest), 1); });
}

int Tasks::CountClaimable() {
    const auto isClaimable = [](TaskStatus status) { return status == TaskStatus::Claimable; };
    int count = 0;
    for (const auto& [id, state] : GetDailyTasks()) count += isClaimable(GetDailyStatus(id));
    for (const auto& [chest, row] : DataTable<ActivityChestRow>::get_Rows())
        count += isClaimable(GetChestStatus(chest));
    for (const AchievementRow* each : GetAchievements()) count += isClaimable(GetAchievementStatus(*each));
    return count;
}
