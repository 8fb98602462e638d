#include "game/data/tables/countdown.h"

#include <fmt/format.h>

void Countdown::SetUnits(Units units) {
    shown = units;
    Split();
}

void Countdown::SetTotalMs(std::int64_t ms) {
    totalMs = ms;
    Split();
}

void Countdown::Split() {
    std::int64_t rest = totalMs;
    const auto take = [&](bool isShown, int& part, int length) {
        if (!isShown) return;
        part = static_cast<int>(rest / length);
        rest %= length;
    };
    take(shown.days, days, 86'400'000);
    take(shown.hours, hours, 3'600'000);
    take(shown.minutes, minutes, 60'000);
    take(shown.seconds, seconds, 1000);
    if (shown.milliseconds) milliseconds = rest;
}

std::string Countdown::Format(std::vector<std::string> separators, bool pad, bool skipLeadingZeros) const {
    if (separators.empty()) separators = {":"};
    bool onlyBetween = separators.front() == ":";
    std::size_t next = 0;
    const auto turn = [&] {
        if (next + 1 < separators.size()) ++next;
        else onlyBetween = true;
    };

    const struct {
        bool isShown;
        std::int64_t value;
        int digits;
    } parts[] = {{shown.days, days, 1},
                 {shown.hours, hours, 2},
                 {shown.minutes, minutes, 2},
                 {shown.seconds, seconds, 2},
                 {shown.milliseconds, milliseconds, 3}};
    int following = shown.days + shown.hours + shown.minutes + shown.seconds + shown.milliseconds;
    std::string text;
    for (const auto& part : parts) {
        if (!part.isShown) continue;
        --following;
        const bool isLeadingZero = text.empty() && part.value == 0 && &part != std::end(parts) - 1;
        if (!(skipLeadingZeros && isLeadingZero)) {
            text += fmt::format("{:0{}}", part.value, pad ? part.digits : 1);
            if (onlyBetween && following == 0) continue;
            text += separators[next];
        }
        turn();
    }
    return text;
}
