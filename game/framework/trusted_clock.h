#pragma once

#include "engine/base/services.h"
#include "game/framework/uptime_clock.h"
#include "game/save/saved_value.h"

#include <chrono>

// The time that the player cannot move. It comes from a time service, and the machine's uptime carries it on. Until the
// service has answered once, it is the machine's date at the start of the game; where no service is configured, that
// date stands in for one.
class TrustedClock {
public:
    using TimePoint = std::chrono::sys_time<std::chrono::milliseconds>;

    void SetUp();  // after PerFrameCallbacker

    static void EnableSync(std::vector<std::string> timeUrls);  // the next one is asked when one does not answer
    static void RequestSync();
    static bool IsSynced() { return Service<TrustedClock>().synced; }
    static bool IsSyncing() { return Service<TrustedClock>().syncing; }
    // Calls at once, or when the question on its way has ended, with or without an answer.
    static void RunWhenSynced(std::function<void()> callback, bool requestSync);

    static std::int64_t NowUnixMs();  // the same for a whole frame
    static std::int64_t NowUnixSeconds() { return NowUnixMs() / 1000; }
    static TimePoint Now() { return TimePoint(std::chrono::milliseconds(NowUnixMs())); }
    static TimePoint NowPlusHours(float hours) { return Now() + std::chrono::seconds(std::int64_t(hours * 3600)); }
    static TimePoint FromUnixSeconds(std::int64_t seconds) { return TimePoint(std::chrono::seconds(seconds)); }

    // Days begin at midnight where the player is.
    static std::int64_t LocalMs() { return NowUnixMs() + Service<TrustedClock>().localUtcOffsetMs; }
    static int TodayIndex() { return static_cast<int>(LocalMs() / dayMs); }  // since 1970
    static constexpr std::int64_t dayMs = 86'400'000;

    // The latest trusted time of an earlier start, or of this one.
    static std::int64_t SavedTime() { return Service<TrustedClock>().savedTime; }
    static void SaveNow();

    Signal<> onSynced;  // the first time only
    std::int64_t localUtcOffsetMs = 0;

private:
    void Tick();
    void Ask(std::size_t service);
    void Read(const std::string& answer);
    void EndSync();
    void Accept(std::int64_t serverMs);

    std::vector<std::string> timeUrls;
    bool syncEnabled = false, syncing = false, synced = false;
    std::vector<std::function<void()>> waiting;
    float retryCountdown = 0, saveCountdown = 0;  // seconds

    std::int64_t baseMs = 0;  // the time when `uptime` started
    UptimeClock uptime;
    SavedValue<std::int64_t> savedTime{"trusted_time"};
};
