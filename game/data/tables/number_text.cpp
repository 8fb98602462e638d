#include "game/data/tables/number_text.h"
#include "game/data/tables/countdown.h"
#include "game/data/tables/localization.h"

#include <fmt/format.h>

#include <cmath>

std::string NumberText(double number) {
    std::string digits = fmt::format("{:.1f}", std::abs(number));  // one place behind the point is enough
    if (digits.ends_with(".0")) digits.resize(digits.size() - 2);
    for (auto i = static_cast<int>(std::min(digits.find('.'), digits.size())) - 3; i > 0; i -= 3)
        digits.insert(i, 1, ',');
    if (number < 0 && digits != "0") digits.insert(0, "−");
    return digits;
}

std::string PercentText(double share) { return Localization::Fill("common_percent", share * 100); }

std::string BonusText(std::string written) { return (written.starts_with("−") ? "" : "+") + written; }

std::string TimeText(std::int64_t seconds) {
    if (seconds > 86400) {
        const Countdown time(seconds * 1000, {.days = true, .hours = true, .minutes = true});
        return Localization::Fill("common_days", time.days, time.hours, time.minutes);
    }
    const std::int64_t hours = seconds / 3600, minutes = seconds / 60 % 60;
    return hours > 0 ? fmt::format("{}:{:02}:{:02}", hours, minutes, seconds % 60)
                     : fmt::format("{}:{:02}", minutes, seconds % 60);
}
