#include "game/framework/player_time.h"
#include "game/framework/uptime_clock.h"

#include <cstdlib>

// A leap ahead may be real: the player was away. It is believed once a seventh of its length has passed.
bool PlayerTime::IsLeapDoubtful() const { return latest - leapTo < (leapTo - leapFrom) / 7; }

void PlayerTime::DropDamage(std::int64_t date) {
    constexpr int most = 100'000;  // days: no clock is that wrong
    for (SavedValue<std::int64_t>* each : {&latest, &leapFrom, &leapTo, &farthest, &behindSince})
        if (std::abs(*each / dayMs - date / dayMs) > most) *each = 0;
    if (behindBy < 0 || behindBy / dayMs > most) behindBy = 0;
}

void PlayerTime::ReadOldSave() {
    static const std::string days = "days_behind";
    const auto behind = SaveStore::TryLoad<int>(days);
    if (!behind) return;
    behindBy = *behind * dayMs;
    SaveStore::Delete(days);
}

static std::int64_t MachineStart(std::int64_t date) { return date - UptimeClock::NowMs(); }

bool PlayerTime::IsStartKnown(std::int64_t date) const { return std::abs(MachineStart(date) - machineStart) < 60'000; }

// Without a battery and a network, a machine begins with the same date each time.
bool PlayerTime::HasBegunAnew(std::int64_t date) const {
    return IsStartKnown(date) && date < latest && (behindBy > 0 || UptimeClock::NowMs() < latestUptime);
}

void PlayerTime::Follow(std::int64_t date) {
    constexpr std::int64_t firstDate = 1'767'225'600'000;  // 2026-01-01: the game is no older
    ReadOldSave();
    DropDamage(date);
    const std::int64_t known = latest > 0 ? latest.Value() : firstDate, least = known + LeastSinceLatest();
    const auto reaches = [date](std::int64_t moment) { return date >= moment - dayMs; };
    const bool isRight = reaches(known) || (IsLeapDoubtful() && reaches(leapFrom));
    std::int64_t by = behindBy;
    if (isRight && !HasBegunAnew(date)) by = 0;
    else if (At(date) < least) by = least + 1 - date;  // so that nothing he has begun lies in the future
    if (by == behindBy) return;
    const bool wasRight = behindBy == 0;
    behindBy = by;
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
    if (!IsStartKnown(date)) machineStart = MachineStart(date);
}

std::optional<TimeShift> PlayerTime::Trust(std::int64_t date) {
    Follow(date);
    const std::int64_t now = At(date), passed = now - latest, by = passed - LeastSinceLatest();
    const bool wasAhead = passed < -dayMs || (by < -dayMs && IsLeapDoubtful());
    const bool wasBehind = behindSince > 0 && behindBy == 0;
    const TimeShift shift{wasAhead ? now : behindSince.Value(), by};
    if (wasBehind) behindSince = 0;
    if (latest > 0 && (by > dayMs || wasAhead)) {  // what the machine has been through is no leap
        if (!IsLeapDoubtful()) leapFrom = latest.Value();
        leapTo = now;
        if (!wasAhead) farthest = now;
    }
    Keep(date);
    return wasAhead || wasBehind ? std::optional(shift) : std::nullopt;
}
