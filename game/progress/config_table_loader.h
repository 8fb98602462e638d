#pragma once

#include "game/data/player/regen_resource.h"
#include "game/progress/level_records.h"

// The way through the chapters: which are open, which are finished, what was reached. A chapter opens when the one
// before it is finished in the same mode, and whoever finishes it can play it in the next harder one. Here a level is a
// chapter, and a stage one of its rooms.
class ConfigTableLoader {
public:
    void SetUp();   // after PerFrameCallbacker
    void Reload();  // brings the records up to the tables of today

    static void CompleteLevel(int level, GameMode mode = GameMode::Adventure);
    static bool IsCompleted(int level, GameMode mode);
    static GameMode ModeBefore(GameMode mode);           // the one that is a little easier
    static bool IsOpenInMode(int level, GameMode mode);  // finished in the mode before it
    static int GetOpeningLevel(GameMode mode);           // whoever finishes it there opens this mode; 0: it always is
    static bool IsModeOpen(GameMode mode);
    static int GetCurrentLevel(GameMode mode);  // to play next, or the last one finished
    static int CountOpenLevels();
    static int GetStageCount(int level);
    static LevelRecord* GetLevel(int level, GameMode mode);  // null when there is none

    // The farthest room; whoever moves it calls RefreshMilestones.
    static SavedValue<BestProgressRecord>& GetBestProgress(GameMode mode);
    static void RefreshMilestones(GameMode mode);
    static std::vector<const MilestoneRow*> GetMilestoneRowsOfLevel(int level);
    static std::vector<const MilestoneRow*> GetReachedMilestones(GameMode mode);  // not yet claimed
    static const MilestoneRow* GetNextMilestone(GameMode mode);                   // null when all are reached
    static MilestoneRecord* GetMilestone(int id, GameMode mode);                  // null when there is none
    // Those that the player looks at: all that wait, or else the last one claimed, with one before and two after them.
    static std::vector<MilestoneRecord*> CollectListWindow(GameMode mode);
    static int FindMilestoneId(int level, int stage);  // -1 when there is none

    static void AddEntry(GameMode mode, int level, int entryId, std::int64_t time, std::int64_t value);  // once
    static bool HasEntry(GameMode mode, int level, int entryId);
    static std::optional<ConfigRegistryEntry> FindPendingEntry();
    static bool MarkEntryDone(const ConfigRegistryEntry& entry);  // false when it is

    static void CompleteAllLevels();  // for developers

    Signal<int, GameMode> onLevelCompleted;  // level

private:
    SavedValue<BestProgressRecord> best[3] = {
        SavedValue<BestProgressRecord>("best_progress"),
        SavedValue<BestProgressRecord>("best_progress_mode2"),
        SavedValue<BestProgressRecord>("best_progress_mode3"),
    };
};
