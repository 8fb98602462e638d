#include "game/progress/config_table_loader.h"
#include "engine/system/input.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "game/services/analytics.h"

template <class Adventure, class Hard, class Heroic>
static Adventure* RecordOf(int id, GameMode mode) {
    switch (mode) {
        case GameMode::Adventure: return TableRegistry<Adventure>::Get(id);
        case GameMode::Hard: return TableRegistry<Hard>::Get(id);
        case GameMode::Heroic: return TableRegistry<Heroic>::Get(id);
        default: return nullptr;
    }
}

LevelRecord* ConfigTableLoader::GetLevel(int level, GameMode mode) {
    return RecordOf<LevelRecord, Mode2LevelRecord, Mode3LevelRecord>(level, mode);
}

MilestoneRecord* ConfigTableLoader::GetMilestone(int id, GameMode mode) {
    return RecordOf<MilestoneRecord, Mode2MilestoneRecord, Mode3MilestoneRecord>(id, mode);
}

bool ConfigTableLoader::IsCompleted(int level, GameMode mode) {
    const LevelRecord* record = GetLevel(level, mode);
    return record && record->state == LevelRecord::Completed;
}

bool ConfigTableLoader::IsOpenInMode(int level, GameMode mode) {
    return mode == GameMode::Adventure || IsCompleted(level, ModeBefore(mode));
}

GameMode ConfigTableLoader::ModeBefore(GameMode mode) {
    return mode == GameMode::Heroic ? GameMode::Hard : GameMode::Adventure;
}

int ConfigTableLoader::GetOpeningLevel(GameMode mode) {
    static constexpr int levels[] = {0, 4, 3, 7};
    return levels[static_cast<int>(mode)];
}

bool ConfigTableLoader::IsModeOpen(GameMode mode) {
    return mode == GameMode::Adventure || IsCompleted(GetOpeningLevel(mode), ModeBefore(mode));
}

static bool IsReached(int level, int stage, GameMode mode) {
    const BestProgressRecord& best = ConfigTableLoader::GetBestProgress(mode);
    return std::pair(level, stage) <= std::pair(best.level, best.stage);
}

static int StateFromTable(const LevelRow& row, GameMode mode) {
    if (row.open == 0) return LevelRecord::NotAvailable;
    if (row.id == 1) return LevelRecord::Seen;
    return ConfigTableLoader::IsCompleted(row.id - 1, mode) ? LevelRecord::Unlocked : LevelRecord::Locked;
}

static void UnlockSlot(int level) {
    TimedSlotRecord* slot = TableRegistry<TimedSlotRecord>::Get(level);
    if (!slot || slot->state != TimedSlotRecord::Locked) return;
    slot->state = TimedSlotRecord::Idle;
    slot->collected = 1;
    slot->Save();
}

void ConfigTableLoader::SetUp() {
    Reload();
    Service<PerFrameCallbacker>().onFrame.Add({}, [] {
        if (!GameRoot::get_Instance().debugMode || !Input::WentDown("C")) return;
        if (const auto entry = FindPendingEntry()) MarkEntryDone(*entry);
    });
}

static void BringUpToDate(const LevelRow& row, GameMode mode) {
    LevelRecord& record = *ConfigTableLoader::GetLevel(row.id, mode);
    const bool isDecided = record.IsOpen() || record.state == LevelRecord::Completed;
    int state = isDecided ? record.state : StateFromTable(row, mode);
    // A damaged save may have lost this, and to clear an old room again would not bring it back.
    if (state != LevelRecord::NotAvailable && IsReached(row.id, row.stageCount, mode)) state = LevelRecord::Completed;
    if (std::exchange(record.state, state) != state) record.Save();
    if (mode == GameMode::Adventure && state == LevelRecord::Completed) UnlockSlot(row.id);  // which may be newer
}

template <class... Records>
static void LoadRecords() {
    (TableRegistry<Records>::LoadAll(), ...);
}

void ConfigTableLoader::Reload() {
    DataTable<LevelRow>::Load("levels");
    DataTable<MilestoneRow>::Load("milestones");
    DataTable<TimedSlotRow>::Load("timed_slots");
    LoadRecords<TimedSlotRecord, LevelRecord, Mode2LevelRecord, Mode3LevelRecord>();
    LoadRecords<MilestoneRecord, Mode2MilestoneRecord, Mode3MilestoneRecord>();
    for (const GameMode mode : chapterModes) {
        GetBestProgress(mode).SetDefault({});
        for (const auto& [id, row] : DataTable<LevelRow>::get_Rows()) BringUpToDate(row, mode);
        RefreshMilestones(mode);
    }
}

void ConfigTableLoader::CompleteLevel(int level, GameMode mode) {
    LevelRecord* record = GetLevel(level, mode);
    if (!record) return;
    record->state = LevelRecord::Completed;
    record->Save();
    if (mode == GameMode::Adventure) UnlockSlot(level);
    if (mode == GameMode::Adventure && level == 3) Analytics::LogProgressEvent("chapter_3");
    LevelRecord* next = GetLevel(level + 1, mode);
    if (next && next->state != LevelRecord::NotAvailable && next->state != LevelRecord::Completed) {
        next->state = LevelRecord::Unlocked;
        next->Save();
    }
    if (next && mode == GameMode::Adventure)
        Analytics::LogEvent("chapter_finished", level, GameDataManager::GetPlayerLevel(),
                            GameDataManager::CountStarts() - 1);  // the runs that he had needed before
    Service<ConfigTableLoader>().onLevelCompleted.Send(level, mode);
}

int ConfigTableLoader::GetCurrentLevel(GameMode mode) {
    int completed = 1;
    for (const auto& [id, row] : DataTable<LevelRow>::get_Rows()) {
        const LevelRecord* record = GetLevel(id, mode);
        if (record && record->IsOpen()) return id;
        if (record && record->state == LevelRecord::Completed) completed = id;
    }
    return completed;
}

int ConfigTableLoader::CountOpenLevels() {
    int count = 0;
    for (const auto& [id, row] : DataTable<LevelRow>::get_Rows()) count += row.open;
    return count;
}

int ConfigTableLoader::GetStageCount(int level) {
    const LevelRow* row = DataTable<LevelRow>::Get(level);
    return row ? row->stageCount : 0;
}

SavedValue<BestProgressRecord>& ConfigTableLoader::GetBestProgress(GameMode mode) {
    return Service<ConfigTableLoader>().best[mode == GameMode::Heroic ? 2 : mode == GameMode::Hard ? 1 : 0];
}

static bool IsReached(const MilestoneRow& row, GameMode mode) { return IsReached(row.level, row.stage, mode); }

// The rows that pass, in the order of their ids.
template <class Test>
static std::vector<const MilestoneRow*> FindMilestones(const Test& test) {
    std::vector<const MilestoneRow*> found;
    for (const auto& [id, row] : DataTable<MilestoneRow>::get_Rows())
        if (test(row)) found.push_back(&row);
    return found;
}

void ConfigTableLoader::RefreshMilestones(GameMode mode) {
    for (const MilestoneRow* row : FindMilestones([=](const MilestoneRow& each) { return IsReached(each, mode); })) {
        MilestoneRecord* record = GetMilestone(row->id, mode);
        if (!record || record->state != MilestoneRecord::Unreached) continue;
        record->state = MilestoneRecord::Reached;
        record->Save();
    }
}

std::vector<const MilestoneRow*> ConfigTableLoader::GetMilestoneRowsOfLevel(int level) {
    return FindMilestones([=](const MilestoneRow& row) { return row.level == level; });
}

std::vector<const MilestoneRow*> ConfigTableLoader::GetReachedMilestones(GameMode mode) {
    return FindMilestones([=](const MilestoneRow& row) {
        const MilestoneRecord* record = GetMilestone(row.id, mode);
        return record && record->state == MilestoneRecord::Reached;
    });
}

const MilestoneRow* ConfigTableLoader::GetNextMilestone(GameMode mode) {
    const auto rows = FindMilestones([=](const MilestoneRow& row) { return !IsReached(row, mode); });
    return rows.empty() ? nullptr : rows.front();
}

std::vector<MilestoneRecord*> ConfigTableLoader::CollectListWindow(GameMode mode) {
    std::vector<MilestoneRecord*> window;
    int last = 0;
    const auto add = [&](int id) {
        if (MilestoneRecord* record = GetMilestone(id, mode)) window.push_back(record);
    };
    for (const MilestoneRow* row : GetReachedMilestones(mode)) {
        if (window.empty()) add(row->id - 1);
        add(last = row->id);
    }
    if (window.empty()) {
        for (const auto& [id, row] : DataTable<MilestoneRow>::get_Rows())
            if (GetMilestone(id, mode)->state == MilestoneRecord::Claimed) last = id;
        add(last - 1);
        add(last);
    }
    add(last + 1);
    add(last + 2);
    return window;
}

int ConfigTableLoader::FindMilestoneId(int level, int stage) {
    const auto rows = FindMilestones([=](const MilestoneRow& row) { return row.level == level && row.stage == stage; });
    return rows.empty() ? -1 : rows.front()->id;
}

static ConfigRegistryEntry* FindEntry(GameMode mode, int level, int entryId) {
    LevelRecord* record = ConfigTableLoader::GetLevel(level, mode);
    if (!record) return nullptr;
    for (ConfigRegistryEntry& each : record->entries)
        if (each.entryId == entryId) return &each;
    return nullptr;
}

bool ConfigTableLoader::HasEntry(GameMode mode, int level, int entryId) { return FindEntry(mode, level, entryId); }

void ConfigTableLoader::AddEntry(GameMode mode, int level, int entryId, std::int64_t time, std::int64_t value) {
    LevelRecord* record = GetLevel(level, mode);
    if (!record || HasEntry(mode, level, entryId)) return;
    record->entries.push_back({entryId, mode, level, time, value});
    record->Save();
}

std::optional<ConfigRegistryEntry> ConfigTableLoader::FindPendingEntry() {
    for (const GameMode mode : chapterModes)
        for (const auto& [id, row] : DataTable<LevelRow>::get_Rows())
            for (const ConfigRegistryEntry& each : GetLevel(id, mode)->entries)
                if (each.done == 0) return each;
    return {};
}

bool ConfigTableLoader::MarkEntryDone(const ConfigRegistryEntry& entry) {
    ConfigRegistryEntry* found = FindEntry(entry.mode, entry.level, entry.entryId);
    if (!found || std::exchange(found->done, 1) == 1) return false;
    GetLevel(entry.level, entry.mode)->Save();
    return true;
}

void ConfigTableLoader::CompleteAllLevels() {
    for (const GameMode mode : chapterModes)
        for (const auto& [id, row] : DataTable<LevelRow>::get_Rows()) {
            if (row.open == 0) continue;
            CompleteLevel(id, mode);
            GetBestProgress(mode) = {id, row.stageCount};
            RefreshMilestones(mode);
        }
}
