#include "game/framework/player_time.h"
#include "game/framework/uptime_clock.h"

#include <cstdlib>

// Perhaps he has really been away. Then the date is believed after a while.
bool PlayerTime::IsLeapDoubtful() const { return latest - leapTo < (leapTo - leapFrom) / 7; }

void PlayerTime::DropDamage(std::int64_t date) {
    constexpr int most = 100'000;  // days: no clock is that wrong
    for (SavedValue<std::int64_t>* each : {&latest, &leapFrom, &leapTo, &farthest, &behindSince})
        if (std::abs(*each / dayMs - date / dayMs) > most) *each = 0;
    if (daysBehind < 0 || daysBehind > most) daysBehind = 0;
}

void PlayerTime::Follow(std::int64_t date) {
    constexpr std::int64_t firstDate = 1'767'225'600'000;  // 2026-01-01: the game is no older
    DropDamage(date);
    const std::int64_t known = latest > 0 ? latest.Value() : firstDate;
    const auto reaches = [date](std::int64_t moment) { return date >= moment - dayMs; };
    int days = daysBehind;
    if (reaches(known) || (IsLeapDoubtful() && reaches(leapFrom))) days = 0;
    else if (At(date) < known - dayMs) days = static_cast<int>((known - date + dayMs - 1) / dayMs);
    if (days == daysBehind) return;
    const bool wasRight = daysBehind == 0;
    daysBehind = days;
    if (wasRight) behindSince = At(date);
}

// How long the game was closed, as far as the machine knows: it may have been started anew meanwhile.
std::int64_t PlayerTime::LeastSinceLatest() const {
    const std::int64_t now = UptimeClock::NowMs();
    if (latestUptime == 0) return 0;
    return now >= latestUptime ? now - latestUptime : now;
}

void PlayerTime::Keep(std::int64_t date) {
    latest = At(date);
    latestUptime = UptimeClock::NowMs();
}

std::optional<TimeShift> PlayerTime::Trust(std::int64_t date) {
    Follow(date);
    const std::int64_t now = At(date), passed = now - latest, by = passed - LeastSinceLatest();
    const bool wasAhead = passed < -dayMs || (by < -dayMs && IsLeapDoubtful());
    const bool wasBehind = behindSince > 0 && daysBehind == 0;
    const TimeShift shift{wasAhead ? now : behindSince.Value(), by};
    if (wasBehind) behindSince = 0;
    if (latest > 0 && (passed > dayMs || wasAhead)) {
        if (!IsLeapDoubtful()) leapFrom = latest.Value();
        leapTo = now;
        if (!wasAhead) farthest = now;
    }
    Keep(date);
    return wasAhead || wasBehind ? std::optional(shift) : std::nullopt;
}
