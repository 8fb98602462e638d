#pragma once

#include "engine/base/services.h"
#include "game/framework/player_time.h"
#include "game/framework/uptime_clock.h"

#include <chrono>

// The time that the player cannot move. It comes from a time service, and the machine's uptime carries it on. Until the
// service has answered once, it is the machine's date at the start of the game. Where no service is configured, the
// machine's date stands in for one, also when it is corrected while the game runs.
//
// What lasts for the player goes by PlayerMs and TodayIndex, so that a wrong date costs him nothing: see PlayerTime.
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

    // The date.
    static std::int64_t NowUnixMs();  // the same for a whole frame
    static std::int64_t NowUnixSeconds() { return NowUnixMs() / 1000; }
    static TimePoint Now() { return TimePoint(std::chrono::milliseconds(NowUnixMs())); }
    static TimePoint NowPlusHours(float hours) { return Now() + std::chrono::seconds(std::int64_t(hours * 3600)); }
    static TimePoint FromUnixSeconds(std::int64_t seconds) { return TimePoint(std::chrono::seconds(seconds)); }
    static int CalendarDay() { return DayOf(NowUnixMs()); }

    // The player's time. His days begin at midnight where he is, and are counted since 1970.
    static std::int64_t PlayerMs() { return Service<TrustedClock>().player.At(NowUnixMs()); }
    static std::int64_t LocalMs() { return PlayerMs() + Service<TrustedClock>().localUtcOffsetMs; }
    static int TodayIndex() { return DayOf(PlayerMs()); }
    static int DayOf(std::int64_t ms) {
        return static_cast<int>((ms + Service<TrustedClock>().localUtcOffsetMs) / dayMs);
    }
    static constexpr std::int64_t dayMs = PlayerTime::dayMs;

    // A day that was noted while the date was ahead becomes the one that it was, and today at the latest. True when it
    // was one, and wants to be saved.
    static bool Mend(int& day);
    static int Mended(SavedValue<int>& day);

    // The player's time when it was last trusted, in an earlier start or in this one; 0: never.
    static std::int64_t SavedTime() { return Service<TrustedClock>().player.Latest(); }
    static void SaveNow();

    Signal<> onSynced;  // the first time only
    Signal<TimeShift> onPutRight;
    std::int64_t localUtcOffsetMs = 0;

private:
    void Tick();
    void Ask(std::size_t service, std::int64_t doubtful = 0);
    bool IsLikely(std::int64_t serverMs) const;
    void EndSync();
    void Accept(std::int64_t serverMs);

    std::vector<std::string> timeUrls;
    bool syncEnabled = false, syncing = false, synced = false;
    std::vector<std::function<void()>> waiting;
    float retryCountdown = 0, saveCountdown = 0;  // seconds

    std::int64_t baseMs = 0;  // the time when `uptime` started
    UptimeClock uptime;
    PlayerTime player;
};
