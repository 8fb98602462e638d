#pragma once

#include "engine/base/services.h"
#include "game/data/program/resource_version.h"
#include "game/save/saved_value.h"

// Who plays here, since when, and how often: the few facts about an installation that conditions, offers and support
// ask for.
class SettingsValues {
public:
    struct Account {
        std::string id, name;
    };

    void SetUp();  // after App and AppConfigJson; counts this start

    // The id and name of the account, if the login mode has one and somebody is signed in; otherwise the local ones.
    static std::string GetPlayerId();
    static std::string GetDisplayName();
    static std::string GetCombinedId();  // for support: the local id, and the account's if it differs
    static int GetLoginMode() { return Service<SettingsValues>().loginMode; }
    std::function<std::optional<Account>(int loginMode)> findAccount;  // filled in by whoever signs in

    static int GetDaysBetweenStoredDays();  // days without the game before the latest one with it
    // Marks today. Conditions ask how long ago that was, and what Analytics had counted by the first mark.
    static void MarkDay(int dayIndex, int daysSinceFirst);
    static int GetDaysSinceMarkDay();

    static double GetPlaySecondsToday();
    // How much somebody has played: 0, 10 to 13 by a count that the caller keeps, 20 to 23 by minutes.
    static int GetPlayTimeTier();
    static int GetCountTier(int count);
    static int GetTier(int count, int dayIndex);  // the first of the two; 1 when only the days are many

    SavedValue<std::string> generatedId{"player_id"};  // the local one
    SavedValue<int> launchCount{"launch_count"};
    SavedValue<std::int64_t> firstLaunchSeconds{"first_launch_seconds"};  // since 1970
    SavedValue<std::string> firstAppVersion{"first_app_version"};
    SavedValue<std::string> firstResourceVersion{"first_resource_version"};
    SavedValue<int> firstMarkDayIndex{"first_mark_day_index"};
    SavedValue<int> firstMarkDaysSinceFirst{"first_mark_days"};

private:
    void CountStart();
    void CountActiveDay();
    void DailyRollover();

    int loginMode = 0;  // 0: no account
    int dayThreshold = 0;
    std::vector<float> playTimeThresholds;  // minutes; four of each, or none
    std::vector<int> countThresholds;

    SavedValue<int> markDay{"mark_day"};
    SavedValue<int> lastActiveDay{"last_active_day"};
    SavedValue<int> previousActiveDay{"previous_active_day"};
    SavedValue<int> dayStartDay{"day_start_day"};
    SavedValue<double> dayStartPlayTime{"day_start_play_time"};
};
