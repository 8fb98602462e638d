#pragma once

#include "game/save/saved_value.h"

#include <optional>

// A wrong date has been put right: what the player began since then moves by that much.
struct TimeShift {
    std::int64_t since = 0, by = 0;  // milliseconds of the player's time
};

// The time that counts for the player: for his days, and for whatever lasts. It is the date, which may be wrong for a
// while, the machine's or a service's. The next date shows it:
// - It comes back to where it had leapt from, so it was ahead. The player's time comes back, too, and the days that he
//   had there follow the one that it leapt from.
// - It falls back further, so it is behind. His time goes on from where it was until the date is right again, also when
//   each start of the machine begins with the same date.
// Either way, whatever he began in between lasts as long as if the date had never been wrong.
class PlayerTime {
public:
    static constexpr std::int64_t dayMs = 86'400'000;
    static constexpr auto uptimeKey = "trusted_uptime", startKey = "machine_start";  // of what is known of this machine

    std::int64_t At(std::int64_t date) const { return date + behindBy; }
    void Follow(std::int64_t date);  // which may still prove wrong

    // With a date that is trusted.
    std::optional<TimeShift> Trust(std::int64_t date);  // none when the last one was right, as far as anybody knows
    void Keep(std::int64_t date);

    std::int64_t Latest() const { return latest; }  // that was trusted; 0: none
    std::int64_t LatestDate() const { return latest - behindBy; }

    // The last leap ahead, and when it was put right; 0: it was not.
    std::int64_t LeapFrom() const { return leapFrom; }
    std::int64_t LeapAhead() const { return farthest; }
    std::int64_t LeapBack() const { return leapTo < farthest ? leapTo.Value() : 0; }

private:
    bool IsLeapDoubtful() const;
    bool IsStartKnown(std::int64_t date) const;
    bool HasBegunAnew(std::int64_t date) const;
    std::int64_t LeastSinceLatest() const;
    void ReadOldSave();
    void DropDamage(std::int64_t date);  // what only a damaged save can say

    SavedValue<std::int64_t> latest{"trusted_time"}, latestUptime{uptimeKey};
    SavedValue<std::int64_t> machineStart{startKey};  // its date, when the player's time was last trusted
    SavedValue<std::int64_t> leapFrom{"time_leapt_from"}, leapTo{"time_leapt_to"};  // the last one by more than a day
    SavedValue<std::int64_t> farthest{"time_leapt_ahead"};                          // before the way back
    SavedValue<std::int64_t> behindBy{"date_behind_by"};                            // the date; 0: it is right
    SavedValue<std::int64_t> behindSince{"behind_since"};
};
