/*
 * Sends the game's events to its channels and listeners and keeps the counters behind them. SetUp
 * chooses the channels and then starts the session; after that the game reports levels, ads and
 * steps through static methods, which reach the shared state through Router. Saved maxima and a
 * saved set of names keep milestones and once-only events from being repeated.
 */
#include "game/services/analytics.h"
#include "engine/base/log.h"
#include "engine/system/application.h"
#include "game/data/player/counter_store.h"
#include "game/data/program/app.h"
#include "game/data/program/sample_flag.h"
#include "game/data/program/settings_values.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"
#include "game/online/switches/cached_condition.h"
#include "game/save/keyed_value.h"
#include "game/services/sdk_bridge.h"
#include "game/services/sdk_callbacks.h"

#include <fmt/chrono.h>

#include <algorithm>

static constexpr auto sessions = "sessions", videosToday = "videos_today", interstitialsToday = "interstitials_today";
static constexpr auto playerLevel = "player_level_reached", stepEvent = "step", eighteenVideos = "videos_18";

static Analytics& Router() { return Service<Analytics>(); }

// Channels.
void Analytics::SetUp() {
    SampleFlag::Prepare();
    // The channels must be chosen before Init, because the session event it may send looks at
    // their mask. The first-launch flag is cleared last and can still be read during Init.
    EnableChannels();
    Init(false);
    if (firstLaunch) firstLaunch = false;
}

void Analytics::EnableChannels() {
    if (!App::GetSdkSettings().analyticsId.empty()) {
        channelMask |= GameAnalytics;
        LogNote("analytics: started, version " + App::GetAppVersion());
    }
    // This channel needs no id and is on in any case; the other one depends on the settings.
    channelMask |= Native;
    SdkCallbacks& callbacks = SdkCallbacks::Instance();
    callbacks.OnConversionData.Add(&callbacks, [](const std::string& data) { Router().onReport.Send(data); });
}

// Our own channel.
static void Tell(const std::string& what, const std::string& value = "") {
    if (Analytics::IsChannelOn(Analytics::GameAnalytics)) LogNote(fmt::format("analytics: {} {}", what, value));
}

std::string Analytics::GetTalkingDataDeviceId() { return IsChannelOn(GameAnalytics) ? App::GetStoredDeviceId() : ""; }

// Listeners and our own channel get only the values, joined by spaces: a=1 and b=2 arrive as "1
// 2". The keys reach the native channel alone.
void Analytics::LogEventParams(const std::string& name, const Parameters& parameters) {
    std::string values;
    Value::Map native;
    for (const auto& [key, value] : parameters) {
        values += (values.empty() ? "" : " ") + value;
        native[key] = value;
    }
    Router().onEvent.Send(name, values);
    Tell(name, values);
    if (IsChannelOn(Native)) SdkBridge::CustomEvent(name, native);
}

// Once.
bool Analytics::HasLoggedOnce(const std::string& name, bool partial) {
    const auto& keys = Router().onceKeys.Value();
    if (!partial) return keys.contains(name);
    // With partial set, a piece of a noted name is enough: "step" finds "step_2".
    return std::ranges::any_of(keys, [&](const std::string& each) { return each.find(name) != each.npos; });
}

void Analytics::NoteOnce(const std::string& name) {
    auto& keys = Router().onceKeys;
    // The set is changed in place, so it has to be saved by hand. A name that is already there
    // costs no save.
    if (keys.Value().insert(name).second) keys.Save();
}

bool Analytics::LogSceneEvent(const std::string& step, bool once, bool withOsVersion) {
    // What is noted is the bare step, without the system's text, so a step counts as logged
    // whichever form was sent. The result tells whether an event went out now.
    if (once && HasLoggedOnce(step)) return false;
    if (once) NoteOnce(step);
    LogEvent(stepEvent, withOsVersion ? Application::SystemText() + "-" + step : step);
    return true;
}

void Analytics::LogProgressEvent(const std::string& key, bool once) {
    if (once && HasLoggedOnce(key)) return;
    // Noted even if the channels are off, so a once-only event missed that way isn't sent later.
    if (once) NoteOnce(key);
    if (IsProgressChannelOn() && IsChannelOn(Native)) SdkBridge::CustomEvent("progress_" + key, Value::Map());
}

// Levels.
void Analytics::SendMilestone(const std::string& name, int count, std::initializer_list<int> milestones) {
    // Only an exact hit counts: 10 sends "level_10", but a jump from 9 to 11 sends nothing for 10.
    if (std::ranges::count(milestones, count) > 0) LogEventName(fmt::format("{}_{}", name, count));
}

// Takes the last part between separators and ignores those at the end. In "world_12_" the end is
// at 7 and the separator before it at 5, which leaves "12". Without a separator, start is npos,
// and the wrapping sums take the text from its beginning. An empty text, or one of separators
// alone, gives 0.
static int NumberOf(const std::string& level) {
    const std::size_t end = level.find_last_not_of("-_");
    const std::size_t start = level.find_last_of("-_", end);
    return end == level.npos ? 0 : Shortcuts::Parse<int>(level.substr(start + 1, end - start));
}

void Analytics::LevelStart(const std::string& level) {
    Tell("mission begins", level);
    if (IsChannelOn(Native)) SdkBridge::StartLevel(level);
}

void Analytics::LevelFail(const std::string& level, const std::string& reason) {
    Tell("mission failed", level + " " + reason);
    if (IsChannelOn(Native)) SdkBridge::FailLevel(level);
}

void Analytics::LevelFinish(const std::string& level) {
    Tell("mission completed", level);
    if (IsChannelOn(Native)) SdkBridge::FinishLevel(level);
    const int number = NumberOf(level);
    // Replaying a level, or finishing a lower one, is still told to the channels above but can't
    // repeat a milestone.
    if (Router().maxLevel >= number) return;
    Router().maxLevel = number;
    SendMilestone("level", number, {1, 3, 5, 7, 10, 15, 20, 30, 50});
}

void Analytics::ReportPlayerLevel(int level) {
    Analytics& router = Router();
    if (router.accountLevel < level) router.accountLevel = level;
    Tell("player's level", std::to_string(level));
    Value::Map reached;
    reached[playerLevel] = std::to_string(level);
    if (IsChannelOn(Native)) SdkBridge::CustomEvent(playerLevel, reached);
    // The event above goes out for each report, the milestone only for a new maximum.
    if (router.maxPlayerLevel >= level) return;
    router.maxPlayerLevel = level;
    SendMilestone("player_level", level, {1, 3, 5, 7, 10, 15, 20, 30, 50});
}

// Ads.
void Analytics::OnAdEvent(AdFormat format) {
    // When the condition holds, neither counters nor events change. The other two ad methods start
    // with the same test, so shown, completed and offered ads stay comparable.
    if (CachedCondition::Evaluate()) return;
    Analytics& router = Router();
    if (format == AdFormat::Interstitial) router.interstitialShown = router.interstitialShown + 1;
    if (format != AdFormat::RewardedVideo) return;
    router.rewardedShown = router.rewardedShown + 1;
    SendMilestone("videos_shown", router.rewardedShown, {1, 3, 5, 10, 20});
    router.onServerEvent.Send("video_shown");
}

void Analytics::OnAdRewardEvent(AdFormat format, const std::string& text) {
    if (CachedCondition::Evaluate()) return;
    // Sent twice, once with the format's number in the name and once without, so that all formats
    // can also be counted together. Formats other than the two below get no counter.
    LogEvent(fmt::format("ad_completed_{}", static_cast<int>(format)), text);
    LogEvent("ad_completed", text);
    Analytics& router = Router();
    if (format == AdFormat::Interstitial) {
        router.interstitialCompleted = router.interstitialCompleted + 1;
        CounterStore::Add(interstitialsToday, 1);
    }
    if (format != AdFormat::RewardedVideo) return;
    router.rewardedCompleted = router.rewardedCompleted + 1;
    CounterStore::Add(videosToday, 1);
    SendMilestone("videos_completed", router.rewardedCompleted, {3, 6, 8, 12, 18, 25, 30});
    router.onServerEvent.Send("video_completed");
    // Tests for 18 or more, not for 18 alone, so a player already past it is caught too; the
    // once-only key stops the repeats.
    if (router.rewardedCompleted >= 18) LogProgressEvent(eighteenVideos, true);
}

void Analytics::OnAdOpportunity(AdFormat format, const std::string& text) {
    if (CachedCondition::Evaluate()) return;
    LogEvent(fmt::format("ad_opportunity_{}", static_cast<int>(format)), text);
    LogEvent("ad_opportunity", text);
}

// Counters.
float Analytics::GetPlayMinutes() { return static_cast<float>(PerFrameCallbacker::get_PlayTimeSeconds() / 60); }
int Analytics::GetSessionCount() { return Service<SettingsValues>().launchCount; }
// Counts the days recorded by StartSession, so skipped days needn't show here as they may in
// GetDaysSinceFirst.
int Analytics::GetDayIndex() { return CounterStore::DaysRecorded(sessions); }
int Analytics::GetDaysSinceFirst() { return CounterStore::DaysSinceFirst(sessions); }
int Analytics::GetTodayCount() { return CounterStore::Get(videosToday); }
int Analytics::GetInterstitialToday() { return CounterStore::Get(interstitialsToday); }

void Analytics::Init(bool resetFirst) {
    // Comes before the session starts, as it would otherwise wipe what the session has just noted.
    if (resetFirst) ResetCounters();
    Router().StartSession();
}

void Analytics::ResetCounters() {
    Analytics& router = Router();
    // Goes through pointers so that the saved values themselves are zeroed, not copies. The daily
    // counts and recorded days belong to CounterStore and stay.
    for (SavedValue<int>* each :
         {&router.rewardedCompleted, &router.interstitialCompleted, &router.rewardedShown, &router.interstitialShown,
          &router.maxPlayerLevel, &router.maxLevel, &router.accountLevel})
        *each = 0;
    router.onceKeys = {};
}

// Sessions.
void Analytics::StartSession() {
    if (!Service<Application>().settings.goesOn) LogEventName("session");
    // The rest runs only if the day was newly recorded; further starts send no retention events.
    if (!CounterStore::RecordDay(sessions)) return;
    firstDayFlag = GetDayIndex() == 1;
    const auto tell = [this] {  // by then whoever counts sessions listens
        TellRetention();
        onServerEvent.Send("session_start");
    };
    PerFrameCallbacker::AddTimer({}, tell, false, 0);
}

void Analytics::TellRetention() {
    const int day = GetDayIndex();
    if (day == 1) TellFirstDay("first_day");
    // The exchange stands last, so the flag is used up only when the progress channel is on. While
    // it is off, a later call can still send the event.
    if (day == 1 && IsProgressChannelOn() && std::exchange(firstDayFlag, false)) TellFirstDay("first_day_progress");
    if (day == 2 || day == 3 || day == 7) LogEventName(fmt::format("day_{}", day));
}

void Analytics::TellFirstDay(const std::string& name) {
    const auto date = [](float hours) {
        // Cut to whole seconds, because the count is passed on as a time_t. The date is then
        // written in UTC, whatever the machine's time zone.
        const auto time = std::chrono::floor<std::chrono::seconds>(TrustedClock::NowPlusHours(hours));
        return fmt::format("{:%Y-%m-%d}", fmt::gmtime(static_cast<std::time_t>(time.time_since_epoch().count())));
    };
    // The two dates lie 16 hours apart and can differ: at 20:00 UTC, date is already tomorrow's
    // while date_before is today's.
    LogEventParams(name, {{"version", Application::Version()}, {"date", date(8)}, {"date_before", date(-8)}});
}
