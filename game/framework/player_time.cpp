#include "game/framework/player_time.h"

#include <cstdlib>

// Perhaps he has really been away. Then the date is believed after a while.
bool PlayerTime::IsLeapDoubtful() const { return latest - leapTo < (leapTo - leapFrom) / 7; }

void PlayerTime::DropDamage(std::int64_t date) {
    constexpr int most = 100'000;  // days: no clock is that wrong
    for (SavedValue<std::int64_t>* each : {&latest, &leapFrom, &leapTo, &behindSince})
        if (std::abs(*each / dayMs - date / dayMs) > most) *each = 0;
    if (daysBehind < 0 || daysBehind > most) daysBehind = 0;
}

void PlayerTime::Follow(std::int64_t date) {
    DropDamage(date);
    const auto reaches = [date](std::int64_t moment) { return date >= moment - dayMs; };
    int days = daysBehind;
    if (reaches(latest) || (IsLeapDoubtful() && reaches(leapFrom))) days = 0;
    else if (At(date) < latest - dayMs) days = static_cast<int>((latest - date + dayMs - 1) / dayMs);
    if (days == daysBehind) return;
    const bool wasRight = daysBehind == 0;
    daysBehind = days;
    if (wasRight) behindSince = At(date);
}

bool PlayerTime::Trust(std::int64_t date) {
    Follow(date);
    const std::int64_t now = At(date), passed = now - latest;
    if (latest > 0 && std::abs(passed) > dayMs) {
        if (!IsLeapDoubtful()) leapFrom = latest.Value();
        leapTo = now;
    }
    Keep(date);
    return passed < -dayMs;
}

std::int64_t PlayerTime::EndOfDelay() {
    const std::int64_t since = behindSince;
    if (since == 0 || daysBehind > 0) return 0;
    behindSince = 0;
    return since;
}
