#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A duration for the eye. Only the units that are asked for count, so without days the hours go past 23:
//     Countdown left(resource.RemainingMs(), {.hours = true, .minutes = true, .seconds = true});
//     label->text = left.Format({}, true);   // "01:02:03"
class Countdown {
public:
    struct Units {
        bool days = false, hours = false, minutes = false, seconds = false, milliseconds = false;
    };

    Countdown() = default;
    Countdown(std::int64_t ms, Units shown) : totalMs(ms), shown(shown) { Split(); }

    int days = 0, hours = 0, minutes = 0, seconds = 0;
    std::int64_t milliseconds = 0;

    void SetUnits(Units units);  // one that is left out keeps its number
    void SetTotalMs(std::int64_t ms);

    // Without separators ":" stands between the parts. Others, such as {"d ", "h ", "m"}, follow one part each, and then
    // the last of them stands between the rest. `pad`: 01:02. `skipLeadingZeros`: begins with the first that is not 0.
    std::string Format(std::vector<std::string> separators = {}, bool pad = false, bool skipLeadingZeros = false) const;

private:
    void Split();

    std::int64_t totalMs = 0;
    Units shown;
};
