#include "framework/core/kit.h"
#include "framework/toolkit.h"

#include <fmt/format.h>
#include <unicode/gregocal.h>
#include <unicode/smpdtfmt.h>

#include <cmath>

namespace Brindlekit {

using std::chrono::duration_cast;
using Milliseconds = std::chrono::milliseconds;

static UDate ToIcu(Date date) {
    return static_cast<double>(std::chrono::floor<Milliseconds>(date.time_since_epoch()).count());
}
static Date FromIcu(UDate date) { return Date(Milliseconds(static_cast<std::int64_t>(date))); }

Date now() {
    const auto clock = IsRunning() ? TheKit().options.clock : nullptr;
    return clock ? Date(duration_cast<Date::duration>(std::chrono::duration<double>(clock()))) : Date::clock::now();
}

// The user's calendar at that moment.
static std::unique_ptr<icu::Calendar> At(Date date) {
    UErrorCode error = U_ZERO_ERROR;
    std::unique_ptr<icu::Calendar> calendar(icu::Calendar::createInstance(error));
    calendar->setTime(ToIcu(date), error);
    return calendar;
}

static int Part(Date date, UCalendarDateFields field) {
    UErrorCode error = U_ZERO_ERROR;
    return At(date)->get(field, error);
}

static Date Add(Date date, UCalendarDateFields field, int amount) {
    UErrorCode error = U_ZERO_ERROR;
    const auto calendar = At(date);
    calendar->add(field, amount, error);
    return FromIcu(calendar->getTime(error)) + (date - FromIcu(ToIcu(date)));
}

int dw_year(Date date) { return Part(date, UCAL_EXTENDED_YEAR); }
int dw_month(Date date) { return Part(date, UCAL_MONTH) + 1; }
int dw_day(Date date) { return Part(date, UCAL_DATE); }
int dw_hour(Date date) { return Part(date, UCAL_HOUR_OF_DAY); }
int dw_minute(Date date) { return Part(date, UCAL_MINUTE); }
int dw_second(Date date) { return Part(date, UCAL_SECOND); }
int nanosecond(Date date) {
    const auto whole = std::chrono::floor<std::chrono::seconds>(date);
    return static_cast<int>(duration_cast<std::chrono::nanoseconds>(date - whole).count());
}
int dw_weekday(Date date) { return Part(date, UCAL_DAY_OF_WEEK); }
int weekdayOrdinal(Date date) { return Part(date, UCAL_DAY_OF_WEEK_IN_MONTH); }
int weekOfMonth(Date date) { return Part(date, UCAL_WEEK_OF_MONTH); }
int weekOfYear(Date date) { return Part(date, UCAL_WEEK_OF_YEAR); }
int yearForWeekOfYear(Date date) { return Part(date, UCAL_YEAR_WOY); }
int quarter(Date date) { return (dw_month(date) + 2) / 3; }

bool dw_isLeapYear(Date date) {
    const int year = dw_year(date);
    return (year % 4 == 0 && year % 100 != 0) || year % 400 == 0;
}
int dw_daysInYear(Date date) { return dw_isLeapYear(date) ? 366 : 365; }
int dw_daysInMonth(Date date) { return dw_daysInMonth(date, dw_month(date)); }
int dw_daysInMonth(Date date, int month) {
    static constexpr int days[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    if (month < 1 || month > 12) return 30;
    return days[month - 1] + (month == 2 && dw_isLeapYear(date));
}

int dw_weekOfYear(Date date) {
    const Date end = dw_lastdayOfMonth(date);
    int steps = 1;
    while (dw_year(Add(end, UCAL_DATE, -7 * steps)) == dw_year(date)) ++steps;
    return steps;
}
int dw_weeksOfMonth(Date date) {
    return weekOfMonth(dw_lastdayOfMonth(date)) - weekOfMonth(dw_begindayOfMonth(date)) + 1;
}

Date dw_begindayOfMonth(Date date) { return Add(date, UCAL_DATE, 1 - dw_day(date)); }
Date dw_lastdayOfMonth(Date date) { return Add(Add(dw_begindayOfMonth(date), UCAL_MONTH, 1), UCAL_DATE, -1); }
Date dw_dateAfterDay(Date date, int days) { return Add(date, UCAL_DATE, days); }
Date dw_dateAfterMonth(Date date, int months) { return Add(date, UCAL_MONTH, months); }

static std::optional<Date> Offset(std::optional<Date> date, UCalendarDateFields field, int amount) {
    return date ? std::optional(Add(*date, field, amount)) : std::nullopt;
}
std::optional<Date> dw_offsetYears(std::optional<Date> date, int years) { return Offset(date, UCAL_YEAR, years); }
std::optional<Date> dw_offsetMonths(std::optional<Date> date, int months) { return Offset(date, UCAL_MONTH, months); }
std::optional<Date> dw_offsetDays(std::optional<Date> date, int days) { return Offset(date, UCAL_DATE, days); }
std::optional<Date> dw_offsetHours(std::optional<Date> date, int hours) {
    return Offset(date, UCAL_HOUR_OF_DAY, hours);
}

Date dw_dateByAddingYears(Date date, int years) { return Add(date, UCAL_YEAR, years); }
Date dw_dateByAddingMonths(Date date, int months) { return Add(date, UCAL_MONTH, months); }
Date dw_dateByAddingWeeks(Date date, int weeks) { return Add(date, UCAL_WEEK_OF_YEAR, weeks); }
Date dw_dateByAddingDays(Date date, int days) { return date + std::chrono::hours(24) * days; }
Date dw_dateByAddingHours(Date date, int hours) { return date + std::chrono::hours(hours); }
Date dw_dateByAddingMinutes(Date date, int minutes) { return date + std::chrono::minutes(minutes); }
Date dw_dateByAddingSeconds(Date date, int seconds) { return date + std::chrono::seconds(seconds); }

bool dw_isSameDay(Date date, Date other) { return dw_formatYMD(date) == dw_formatYMD(other); }
bool dw_isToday(Date date) { return dw_isSameDay(date, now()); }
int dw_daysAgo(Date date) {
    UErrorCode error = U_ZERO_ERROR;
    return std::max(0, At(date)->fieldDifference(ToIcu(now()), UCAL_DATE, error));
}

// As texts.
static icu::SimpleDateFormat Format(const std::string& format) {
    UErrorCode error = U_ZERO_ERROR;
    return {icu::UnicodeString::fromUTF8(format), icu::Locale::getDefault(), error};
}

std::string dw_stringWithDate(Date date, const std::string& format) {
    icu::UnicodeString text;
    std::string result;
    return Format(format).format(ToIcu(date), text).toUTF8String(result);
}

std::optional<Date> dw_dateWithString(const std::string& text, const std::string& format) {
    UErrorCode error = U_ZERO_ERROR;
    icu::SimpleDateFormat reader = Format(format);
    reader.setLenient(false);
    const UDate date = reader.parse(icu::UnicodeString::fromUTF8(text), error);
    return U_SUCCESS(error) ? std::optional(FromIcu(date)) : std::nullopt;
}

std::string dw_stringWithFormatJaveTime(const Text& milliseconds, const std::string& format) {
    if (!isEffective(milliseconds)) return "";
    return dw_stringWithDate(Date(Milliseconds(std::strtoll(milliseconds->c_str(), nullptr, 10))), format);
}
std::string dw_stringWithFormatJaveTimeYMD(const Text& time) { return dw_stringWithFormatJaveTime(time, dw_ymdFormat); }
std::string dw_stringWithFormatJaveTimeYMDHM(const Text& time) {
    return dw_stringWithFormatJaveTime(time, dw_ymdhmFormat);
}
std::string dw_stringWithFormatJaveTimeYMDHMS(const Text& time) {
    return dw_stringWithFormatJaveTime(time, dw_ymdHmsFormat);
}

std::string dw_formatYMD(Date date) {
    return fmt::format("{}-{:02}-{:02}", dw_year(date), dw_month(date), dw_day(date));
}

template <std::size_t count>
static std::string Name(const char* const (&names)[count], int number) {
    return number >= 1 && number <= static_cast<int>(count) ? names[number - 1] : "";
}

std::string dw_dayFromWeekday(Date date) {
    return Name({"星期天", "星期一", "星期二", "星期三", "星期四", "星期五", "星期六"}, dw_weekday(date));
}
std::string dw_monthWithMonthNumber(int month) {
    return Name({"January", "February", "March", "April", "May", "June", "July", "August", "September", "October",
                 "November", "December"},
                month);
}
std::string dw_monthChineseWithMonthNumber(int month) {
    return Name({"一月", "二月", "三月", "四月", "五月", "六月", "七月", "八月", "九月", "十月", "十一月", "十二月"},
                month);
}

std::string dw_timeInfoWithDate(Date date) {
    return dw_timeInfoWithDateString(dw_stringWithDate(date, dw_ymdHmsFormat));
}

static std::string DaysAgo(Date date, Date today) {
    const bool isThisMonth = dw_year(date) == dw_year(today) && dw_month(date) == dw_month(today);
    int days = dw_day(today) - dw_day(date);
    if (!isThisMonth || days <= 0) days += dw_daysInMonth(date);
    return fmt::format("{}天前", std::abs(days));
}

std::string dw_timeInfoWithDateString(const std::string& text) {
    const Date today = now(), date = dw_dateWithString(text, dw_ymdHmsFormat).value_or(today);
    const double ago = dw_compareSmallDate(today, date);
    const auto count = [](double amount) { return amount <= 0 ? 1 : amount; };
    if (ago < 3600) return fmt::format("{:.0f}分钟前", count(ago / 60));
    if (ago < 86400) return fmt::format("{:.0f}小时前", count(ago / 3600));
    if (ago < 172800) return "昨天";

    const int years = dw_year(today) - dw_year(date), month = dw_month(today), then = dw_month(date);
    const int months = month - then;
    if (years == 0) return std::abs(months) <= 1 ? DaysAgo(date, today) : fmt::format("{}个月前", std::abs(months));
    if (std::abs(years) != 1) return fmt::format("{}年前", std::abs(years));
    if (month == 1 && then == 12) return DaysAgo(date, today);
    if (month == 12 && then == 12) return "1年前";
    return fmt::format("{}个月前", months + 12 >= 0 ? months + 12 : -12 - months);
}

double dw_compareSmallDate(Date smallDate, Date bigDate) {
    return std::chrono::duration<double>(smallDate - bigDate).count();
}

bool dw_compareSmallDate(Date smallDate, Date bigDate, float minutes) {
    const auto elapsed = static_cast<std::int64_t>(-dw_compareSmallDate(smallDate, bigDate)) / 60;
    const bool isOver = minutes <= static_cast<float>(elapsed);
    LogDebug(fmt::format("两时间间隔{}于{:g}", isOver ? "大" : "小", minutes));
    return isOver;
}

}
