#pragma once

#include "game/save/saved_value.h"

// The time that counts for the player: for his days, and for whatever lasts. It is the date, which may be wrong for a
// while, the machine's or a service's. The next date shows it:
// - It comes back to where it had leapt from, so it was ahead. The player's time comes back, too, and what he did in
//   between he did today.
// - It falls back further, so it is behind. His time goes on from where it was until the date is right again, and what he
//   began in between begins then.
class PlayerTime {
public:
    static constexpr std::int64_t dayMs = 86'400'000;

    std::int64_t At(std::int64_t date) const { return date + daysBehind * dayMs; }
    void Follow(std::int64_t date);  // which may still prove wrong

    // With a date that is trusted.
    bool Trust(std::int64_t date);  // true when the last one was ahead
    void Keep(std::int64_t date) { latest = At(date); }

    // Once when the date is no longer behind: since when it was, in the player's time. Else 0.
    std::int64_t EndOfDelay();

    std::int64_t Latest() const { return latest; }  // that was trusted; 0: none
    std::int64_t LatestDate() const { return latest - daysBehind * dayMs; }

private:
    bool IsLeapDoubtful() const;
    void DropDamage(std::int64_t date);  // what only a damaged save can say

    SavedValue<std::int64_t> latest{"trusted_time"};
    SavedValue<std::int64_t> leapFrom{"time_leapt_from"}, leapTo{"time_leapt_to"};  // the last one by more than a day
    SavedValue<int> daysBehind{"days_behind"};                                      // the date
    SavedValue<std::int64_t> behindSince{"behind_since"};
};
