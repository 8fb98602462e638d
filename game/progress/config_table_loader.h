#pragma once

#include "game/progress/level_records.h"

// The way through the chapters: which are open, which are finished, what was reached. A chapter opens when the one
// before it is finished in the same mode, and is played in mode 2 after mode 0, in mode 3 after mode 2.
class ConfigTableLoader {
public:
    void SetUp();   // after PerFrameCallbacker
    void Reload();  // brings the records up to the tables of today

    static void CompleteLevel(int level, int mode = 0);
    static bool IsOpenInMode(int level, int mode);  // finished in the mode before it
    static bool IsModeOpen(int mode);
    static int GetCurrentLevel(int mode);  // to play next, or the last one finished
    static int CountOpenLevels();
    static int GetStageCount(int level);
    static LevelRecord* GetLevel(int level, int mode);  // null when there is none

    // The farthest room; whoever moves it calls RefreshMilestones.
    static SavedValue<BestProgressRecord>& GetBestProgress(int mode);
    static void RefreshMilestones(int mode);
    static std::vector<const MilestoneRow*> GetMilestoneRowsOfLevel(int level);
    static std::vector<const MilestoneRow*> GetReachedMilestones(int mode);  // not yet claimed
    static const MilestoneRow* GetNextMilestone(int mode);                   // null when all are reached
    static int FindMilestoneId(int level, int stage);                        // -1 when there is none

    static void AddEntry(int mode, int level, int entryId, std::int64_t time, std::int64_t value);  // once
    static bool HasEntry(int mode, int level, int entryId);
    static std::optional<ConfigRegistryEntry> FindPendingEntry();
    static void MarkEntryDone(const ConfigRegistryEntry& entry);

    static void CompleteAllLevels();  // for developers

    Signal<int, int> onLevelCompleted;  // level, mode

private:
    SavedValue<BestProgressRecord> best[3] = {
        SavedValue<BestProgressRecord>("best_progress"),
        SavedValue<BestProgressRecord>("best_progress_mode2"),
        SavedValue<BestProgressRecord>("best_progress_mode3"),
    };
};
