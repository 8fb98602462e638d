#pragma once

#include "game/data/player/day_table.h"
#include "game/data/tables/data_table.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/rewards.h"

#include <optional>

// The tasks of the day, the achievements, and the chests that tasks open. What is done follows from the counters; saved
// is only where the player stands.

struct DailyTaskRow : ConfigRow {
    std::string name;  // text key
    int points = 0;    // towards the chests
    Rewards rewards;
    int weight = 0;
    Counter counter = Counter::MonstersKilled;
    int target = 1;
};

struct AchievementRow : ConfigRow {
    // What is measured. Some want the argument: a hero, or a quality; some are only reached or not.
    enum class Measure {
        Total,  // of `counter`
        PlayerLevel,
        HeroesUnlocked,
        HeroUpgrades,
        UpgradeSteps,
        ChaptersDone,
        HeroLevel5,
        SpecialReward,
        WornQuality,  // in all slots, at least
        WornQualityTopTier,
    };

    std::string category, name, description;
    Measure measure = Measure::Total;
    Counter counter = Counter::MonstersKilled;
    int argument = 0;
    int target = 1;
    Rewards rewards;
    int group = 0;  // those of a group come one after the other
    int stage = 1;  // its place in the group
};

struct ActivityChestRow : ConfigRow {  // ids 1 to 4
    int points = 0;
    Rewards rewards;
};

struct TaskRerollRow : ConfigRow {  // id: which one of the day; there are no more than these
    int gems = 0;                   // 0: it is a RewardVideoOffer
};

enum class TaskStatus { InProgress, Claimable, Claimed };

struct DailyTaskState {
    int baseline = 0;  // of the counter when the task was drawn
    bool claimed = false;
};

class Tasks {
public:
    static constexpr int perDay = 5;

    void SetUp();  // after EquipData

    static OrderedMap<int, DailyTaskState>& GetDailyTasks();  // in the order of the draw
    static int GetDailyProgress(int id);                      // never more than its target
    static TaskStatus GetDailyStatus(int id);
    static void ResetDailyTasks();  // draws new ones; the progress of the old ones is lost

    static int CountRerollsLeft();
    static int GetRerollPrice();  // gems
    // Pays, claims all that is done, and draws. None, and nothing happens, when there is none left, or too few gems.
    static std::optional<Rewards> Reroll();

    static std::vector<const AchievementRow*> GetAchievements();  // the current one of each group
    static int GetAchievementProgress(const AchievementRow& row);
    static TaskStatus GetAchievementStatus(const AchievementRow& row);

    static TaskStatus GetChestStatus(int chest);  // 1 to 4

    // These give the rewards and return them, for a screen to show; none when there is nothing to claim.
    static Rewards ClaimDaily(int id);
    static Rewards ClaimAchievement(int id);
    static Rewards ClaimChest(int chest);

    static int CountClaimable();  // with chests
    static bool HasClaimable() { return CountClaimable() > 0; }

private:
    using Daily = SavedDictionary<int, DailyTaskState>;
    static Daily& Today();
    static void BuildDailyTasks(Daily& tasks);

    DayTable<int, DailyTaskState> daily{"daily_tasks", [](auto& today, auto& ahead) {
                                            if (today.Count() == 0) today = ahead;
                                        }};
    SavedDictionary<int, int> stages{"achievement_stages"};  // by group
    SavedSet<int> reached{"achievements_reached"};  // what was once true counts, though the player may change it again
};
