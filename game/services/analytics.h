#pragma once

#include "engine/base/signal.h"
#include "game/save/saved_value.h"
#include "game/services/ads/ad_placement.h"

#include <fmt/format.h>

// The one door for what we want to know about how the game is played. Events go to each channel that is on: that of the
// publisher's services, and one of our own, which only logs. Some numbers are kept, since milestones are events, too.
class Analytics {
public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;
    enum Channel { Second = 2, Progress = 8, GameAnalytics = 16, Native = 2048 };

    void SetUp();  // the channels, and the first session
    static void Noop() {}

    template <class... Values>
    static void LogEvent(const std::string& name, const Values&... values) {  // "gear_merge", "1,4,12"
        std::string text;
        ((text += fmt::format("{}{}", text.empty() ? "" : ",", values)), ...);
        LogEventParams(name, {{name, text}});
    }
    static void LogEventName(const std::string& name) { LogEventParams(name, {}); }
    static void LogEventParams(const std::string& name, const Parameters& parameters);

    // A step of the player's way through the game; mostly only how far he comes the first time counts.
    // False: it was reported before.
    static bool LogSceneEvent(const std::string& step, bool once = true, bool withOsVersion = true);
    static bool HasLoggedOnce(const std::string& name, bool partial = false);  // partial: a name that contains it
    static void LogProgressEvent(const std::string& key, bool once = true);

    static void LevelStart(const std::string& level);
    static void LevelFinish(const std::string& level);  // "Adventure_2_3" is level 3
    static void LevelFail(const std::string& level, const std::string& reason);
    static void ReportPlayerLevel(int level);

    static void OnAdEvent(AdFormat format);  // one was shown
    static void OnAdRewardEvent(AdFormat format, const std::string& text);
    static void OnAdOpportunity(AdFormat format, const std::string& text);

    static bool IsChannelOn(int channel) { return Service<Analytics>().channelMask & channel; }
    static bool IsNativeOrChannel2On() { return IsChannelOn(Native | Second); }
    static bool IsProgressChannelOn() { return IsChannelOn(Progress); }
    static std::string GetTalkingDataDeviceId();  // of our own channel; empty while it is off

    static float GetPlayMinutes();  // of all starts together
    static int GetSessionCount();
    static int GetDayIndex();        // days with a session
    static int GetDaysSinceFirst();  // the first one is 1
    // Videos and other ads: watched to their end today, watched to their end ever, and begun.
    static int GetTodayCount();
    static int GetInterstitialToday();
    static int GetSavedCount() { return Service<Analytics>().rewardedCompleted; }
    static int GetInterstitialCompleted() { return Service<Analytics>().interstitialCompleted; }
    static int GetRewardedShown() { return Service<Analytics>().rewardedShown; }
    static int GetInterstitialShown() { return Service<Analytics>().interstitialShown; }

    static void Init(bool resetFirst);
    static void ResetCounters();

    Signal<const std::string&, const std::string&> onEvent;  // whatever is logged, by name and value
    Signal<const std::string&> onReport;                     // where the game was found, as JSON
    Signal<const std::string&> onServerEvent;                // what servers count: see the names in the .cpp

private:
    static void NoteOnce(const std::string& name);
    static void SendMilestone(const std::string& name, int count, std::initializer_list<int> milestones);
    void EnableChannels();
    void StartSession();
    void TellRetention();
    void TellFirstDay(const std::string& name);

    int channelMask = 0;
    bool firstDayFlag = false;
    SavedValue<int> rewardedCompleted{"videos_completed"}, interstitialCompleted{"interstitials_completed"};
    SavedValue<int> rewardedShown{"videos_shown"}, interstitialShown{"interstitials_shown"};
    SavedValue<int> maxPlayerLevel{"reported_player_level"}, maxLevel{"reported_level"}, accountLevel{"account_level"};
    SavedSet<std::string> onceKeys{"events_logged_once"};
    SavedValue<bool> firstLaunch{"first_launch", true};
};
