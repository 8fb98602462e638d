#include "game/progress/tasks.h"
#include "game/data/program/remote_config.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/equip_data.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/reward_grant.h"

#include <algorithm>

void Tasks::SetUp() {
    DataTable<DailyTaskRow>::Load("daily_tasks");
    DataTable<AchievementRow>::Load("achievements");
    DataTable<ActivityChestRow>::Load("activity_chests");
}

Tasks& Tasks::Today() {
    Tasks& tasks = Service<Tasks>();
    if (tasks.day != TrustedClock::TodayIndex()) {
        tasks.day = TrustedClock::TodayIndex();
        tasks.claimedChests = std::set<int>();
        tasks.Draw();
    }
    return tasks;
}

static bool IsDone(int chapter, Mode mode) {
    const LevelRecord* record = ConfigTableLoader::GetLevel(chapter, mode);
    return record && (record->state == LevelRecord::First || record->state == LevelRecord::Completed);
}

static bool AnyHero(auto fits) {
    for (int hero = 1; hero <= heroCount; ++hero)
        if (fits(hero)) return true;
    return false;
}

static bool MayBeDrawn(const DailyTaskRow& row) {
    GameDataManager& player = GameDataManager::get_Instance();
    if (row.condition == "chapter done") return ConfigTableLoader::IsOpenInMode(1, Mode::Hard);
    if (row.condition == "hard runs open") return ConfigTableLoader::IsModeOpen(Mode::Hard);
    if (row.condition == "chapters left")
        return ConfigTableLoader::IsModeOpen(Mode::Heroic) && !IsDone(7, Mode::Heroic);
    if (row.condition == "endless open") return player.openTabs.Value().contains(3);
    if (row.condition == "levels left") return player.playerLevel.Value().level < GameDataManager::maxPlayerLevel;
    if (row.condition == "hero upgrades left")
        return AnyHero([](int hero) { return HeroUpgradeStore::GetLevel(hero) < HeroUpgradeStore::maxLevel; });
    if (row.condition == "hero levels left")
        return AnyHero([&](int hero) { return player.idLevels.Value()[hero].level < 5; });
    if (row.condition == "ads") return !RemoteConfig::get_AdsRemoved();
    if (!row.condition.empty()) Log(fmt::format("daily_tasks: {}: there is no condition {}", row.id, row.condition));
    return true;
}

void Tasks::Draw() {
    struct Lot : WeightedEntry {
        const DailyTaskRow* row;
    };
    std::vector<Lot> lots;
    for (const auto& [id, row] : DataTable<DailyTaskRow>::get_Rows())
        if (MayBeDrawn(row)) lots.push_back({{row.weight}, &row});
    daily.Value().Clear();
    while (daily.Value().Count() < perDay) {
        const auto drawn = RandomUtil::TakeWeightedChoice(lots);
        if (!drawn) break;  // fewer than five fit today
        daily.Value()[drawn->row->id] = {.baseline = DayCounterKeys::GetToday(drawn->row->counter)};
    }
    daily.Save();
}

void Tasks::ResetDailyTasks() { Today().Draw(); }

OrderedMap<int, DailyTaskState>& Tasks::GetDailyTasks() { return Today().daily.Value(); }

int Tasks::GetDailyProgress(int id) {
    const DailyTaskState* state = GetDailyTasks().Find(id);
    const DailyTaskRow* row = DataTable<DailyTaskRow>::Get(id);
    return state && row ? std::min(DayCounterKeys::GetToday(row->counter) - state->baseline, row->target) : 0;
}

TaskStatus Tasks::GetDailyStatus(int id) {
    const DailyTaskState* state = GetDailyTasks().Find(id);
    const DailyTaskRow* row = DataTable<DailyTaskRow>::Get(id);
    if (state && state->claimed) return TaskStatus::Claimed;
    return state && row && GetDailyProgress(id) == row->target ? TaskStatus::Claimable : TaskStatus::InProgress;
}

static int CountChaptersDone() {
    int count = 0;
    for (const Mode mode : chapterModes)
        for (int chapter = 1; chapter <= ConfigTableLoader::CountOpenLevels(); ++chapter)
            count += IsDone(chapter, mode);
    return count <= 10 ? count - 2 : count <= 16 ? count - 1 : count;
}

static bool AllWorn(int quality, bool topTier) {
    constexpr int topTierLevel = 40;
    for (int slot = 1; slot <= slotCount; ++slot) {
        const EquipItem* item = EquipData::get_Instance().GetWorn(static_cast<EquipSlot>(slot));
        if (!item || item->data->quality != quality || (topTier && item->data->tierLevel != topTierLevel)) return false;
    }
    return true;
}

static int Measured(const AchievementRow& row) {
    GameDataManager& player = GameDataManager::get_Instance();
    using Measure = AchievementRow::Measure;
    switch (row.measure) {
        case Measure::Total: return DayCounterKeys::GetTotal(row.counter);
        case Measure::PlayerLevel: return player.playerLevel.Value().level;
        case Measure::HeroesUnlocked: return static_cast<int>(GameDataManager::GetUnlockedRecordIds().size());
        case Measure::HeroUpgrades: return HeroUpgradeStore::GetLevel(row.argument);
        case Measure::UpgradeSteps: return player.chapterData.Value().count;
        case Measure::ChaptersDone: return CountChaptersDone();
        case Measure::HeroLevel5: return player.idLevels.Value()[row.argument].level >= 5;
        case Measure::SpecialReward: return std::ranges::count(player.claimedIds.Value(), row.argument) > 0;
        case Measure::WornQuality: return AllWorn(row.argument, false);
        case Measure::WornQualityTopTier: return AllWorn(row.argument, true);
    }
    return 0;
}

std::vector<const AchievementRow*> Tasks::GetAchievements() {
    std::vector<const AchievementRow*> current;
    const auto& stages = Service<Tasks>().stages.Value();
    for (const auto& [id, row] : DataTable<AchievementRow>::get_Rows())
        if (const int* stage = stages.Find(row.group); row.stage == (stage ? *stage : 1)) current.push_back(&row);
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

TaskStatus Tasks::GetChestStatus(int chest) {
    const ActivityChestRow* row = DataTable<ActivityChestRow>::Get(chest);
    if (Today().claimedChests.Value().contains(chest)) return TaskStatus::Claimed;
    const bool open = row && DayCounterKeys::GetToday(Counter::ActivityPoints) >= row->points;
    return open ? TaskStatus::Claimable : TaskStatus::InProgress;
}

static Rewards Give(const Rewards& rewards) {
    Rewards given = EquipData::ExpandRewards(rewards);
    GrantRewards(given);
    return given;
}

// Each claim is noted before it is paid, so that an end of the game in between gives nothing twice.
Rewards Tasks::ClaimDaily(int id) {
    if (GetDailyStatus(id) != TaskStatus::Claimable) return {};
    auto& daily = Service<Tasks>().daily;
    daily.Value()[id].claimed = true;
    daily.Save();
    const DailyTaskRow& row = *DataTable<DailyTaskRow>::Get(id);
    DayCounterKeys::Add(Counter::ActivityPoints, row.points);
    return Give(row.rewards);
}

Rewards Tasks::ClaimAchievement(int id) {
    const AchievementRow* row = DataTable<AchievementRow>::Get(id);
    if (!row || !std::ranges::count(GetAchievements(), row) || GetAchievementStatus(*row) != TaskStatus::Claimable)
        return {};
    auto& stages = Service<Tasks>().stages;
    stages.Value()[row->group] = row->stage + 1;
    stages.Save();
    return Give(row->rewards);
}

Rewards Tasks::ClaimChest(int chest) {
    if (GetChestStatus(chest) != TaskStatus::Claimable) return {};
    auto& claimed = Service<Tasks>().claimedChests;
    claimed.Value().insert(chest);
    claimed.Save();
    return Give(DataTable<ActivityChestRow>::Get(chest)->rewards);
}

bool Tasks::HasClaimable() {
    for (const auto& [id, state] : GetDailyTasks())
        if (GetDailyStatus(id) == TaskStatus::Claimable) return true;
    for (const auto& [chest, row] : DataTable<ActivityChestRow>::get_Rows())
        if (GetChestStatus(chest) == TaskStatus::Claimable) return true;
    return std::ranges::any_of(GetAchievements(), [](const AchievementRow* each) {
        return GetAchievementStatus(*each) == TaskStatus::Claimable;
    });
}
