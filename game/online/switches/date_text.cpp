#include "game/online/switches/date_text.h"
#include "game/framework/trusted_clock.h"

#include <fmt/chrono.h>

#include <cstdio>

std::optional<std::int64_t> ParseDate(const std::string& text) {
    using namespace std::chrono;
    unsigned year = 0, month = 0, day = 0, hour = 0, minute = 0;
    int dateEnd = 0, end = 0;
    std::sscanf(text.c_str(), "%4u-%2u-%2u%nT%2u:%2u%n", &year, &month, &day, &dateEnd, &hour, &minute, &end);
    const year_month_day date{std::chrono::year(static_cast<int>(year)), std::chrono::month(month),
                              std::chrono::day(day)};
    const bool isWhole = text.size() == static_cast<std::size_t>(std::max(dateEnd, end));
    if (text.empty() || !isWhole || !date.ok() || hour > 23 || minute > 59) return {};
    const seconds local = sys_days(date).time_since_epoch() + hours(hour) + minutes(minute);
    return local.count() - Service<TrustedClock>().localUtcOffsetMs / 1000;
}

std::string DateText(std::int64_t seconds) { return fmt::format("{:%Y-%m-%dT%H:%M}", fmt::gmtime(seconds)); }
