#include "engine/base/type.h"
#include "game/data/player/counter_store.h"
#include "game/data/player/regen_resource.h"
#include "game/data/player/saved_data_manager.h"
#include "game/data/program/app.h"
#include "game/data/program/settings_values.h"
#include "game/framework/app_bootstrap.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"
#include "game/online/switches/condition_evaluator.h"
#include "game/online/switches/date_text.h"
#include "game/services/analytics.h"

#include <fmt/format.h>

// What each function of a condition reads.

using enum ConditionBuiltin;
using Literal = double (*)(const std::string& literal);

static void Number(ConditionBuiltin id, double (*get)()) {
    ConditionEvaluator::Register({.name = MemberName(id), .numberGetter = [get](const std::string&) { return get(); }});
}
static void NumberOf(ConditionBuiltin id, double (*get)(const std::string& argument)) {
    ConditionEvaluator::Register({.name = MemberName(id), .numberGetter = get});
}
static void Text(ConditionBuiltin id, std::string (*get)()) {
    ConditionEvaluator::Register({.name = MemberName(id), .textGetter = [get](const std::string&) { return get(); }});
}
static void Both(ConditionBuiltin id, std::function<double()> number, std::function<std::string()> text,
                 Literal convert) {
    ConditionEvaluator::Register({.name = MemberName(id),
                                  .numberGetter = [number](const std::string&) { return number(); },
                                  .textGetter = [text](const std::string&) { return text(); },
                                  .convertLiteral = convert});
}

// Who plays, and how.
static bool IsLoggedIn() {
    const SettingsValues& values = Service<SettingsValues>();
    const int mode = SettingsValues::GetLoginMode();
    const bool hasAccounts = mode == 1 || mode == 2;
    return !hasAccounts || (values.findAccount && values.findAccount(mode));
}

static void AddPlayer() {
    Text(PlayerId, SettingsValues::GetPlayerId);
    Text(LocalPlayerId, [] { return Service<SettingsValues>().generatedId.Value(); });
    Number(LoggedIn, [] { return double(IsLoggedIn()); });
    for (const auto id : {ReviewAsked, ReviewRequested}) Number(id, [] { return double(App::IsReviewAsked()); });
    Number(VideosToday, [] { return double(Analytics::GetTodayCount()); });
    Number(Videos, [] { return double(Analytics::GetSavedCount()); });
    NumberOf(CountToday, [](const std::string& counter) { return double(CounterStore::Get(counter)); });
    NumberOf(CountDays, [](const std::string& counter) { return double(CounterStore::DaysRecorded(counter)); });
    NumberOf(Resource, [](const std::string& id) {
        const RegenResource* resource = RegenResourceRegistry::Get(id);
        return resource ? double(resource->get_Value()) : -1;
    });
    NumberOf(IsNew, [](const std::string& notice) { return double(SavedDataManager::IsNew(notice)); });
}

static double PlayedMinutesIn(int parts) { return Analytics::GetPlayMinutes() / static_cast<float>(parts); }

static void AddPlayTime() {
    Number(PlayMinutes, [] { return double(Analytics::GetPlayMinutes()); });
    Number(Sessions, [] { return double(Analytics::GetSessionCount()); });
    Number(PlayMinutesPerDay, [] { return PlayedMinutesIn(Analytics::GetDaysSinceFirst()); });
    Number(PlayMinutesPerPlayedDay, [] { return PlayedMinutesIn(Analytics::GetDayIndex()); });
    Number(PlayMinutesPerSession, [] {
        const int sessions = Analytics::GetSessionCount();
        return sessions == 0 ? 0 : PlayedMinutesIn(sessions);
    });
    Number(TotalPlayMinutes, [] { return PerFrameCallbacker::get_PlayTimeSeconds() / 60; });
    Number(PlaySecondsToday, SettingsValues::GetPlaySecondsToday);
    Number(FirstMarkPlayedDays, [] { return double(Service<SettingsValues>().firstMarkDayIndex); });
    Number(FirstMarkDays, [] { return double(Service<SettingsValues>().firstMarkDaysSinceFirst); });
    Number(DaysAway, [] { return double(SettingsValues::GetDaysBetweenStoredDays()); });
    Number(PlayedDays, [] { return double(Analytics::GetDayIndex()); });
    Number(DaysSinceFirst, [] { return double(Analytics::GetDaysSinceFirst()); });
    Number(DaysSinceMark, [] { return double(SettingsValues::GetDaysSinceMarkDay()); });
}

static void AddTiers() {
    const auto add = [](ConditionBuiltin id, int (*get)()) {
        Both(
            id, get, [get] { return MemberName(PlayerTier(get())); },
            [](const std::string& name) { return double(TypeOf<PlayerTier>().FindMember(name)); });
    };
    add(Tier, [] { return SettingsValues::GetTier(Analytics::GetSavedCount(), Analytics::GetDayIndex()); });
    add(VideoTier, [] { return SettingsValues::GetCountTier(Analytics::GetSavedCount()); });
    add(PlayTimeTier, SettingsValues::GetPlayTimeTier);
}

// Time.
static double LocalOffset() { return static_cast<double>(Service<TrustedClock>().localUtcOffsetMs / 1000); }
static double LocalDate(const std::string& literal) {
    if (const auto seconds = ParseDate(literal)) return static_cast<double>(*seconds);
    ThrowBadData("a date is written like 2027-01-31T18:00, not " + literal);
}
static double UtcDate(const std::string& literal) { return LocalDate(literal) + LocalOffset(); }

static void AddMoment(ConditionBuiltin id, ConditionBuiltin utcId, std::int64_t (*get)()) {
    const auto number = [get] { return static_cast<double>(get()); };
    Both(
        id, number, [get] { return DateText(get() + static_cast<std::int64_t>(LocalOffset())); }, LocalDate);
    Both(
        utcId, number, [get] { return DateText(get()); }, UtcDate);
}

static void AddTime() {
    constexpr int day = 86400;
    Number(TimeIsTrusted, [] { return double(TrustedClock::IsSynced()); });
    Number(Weekday, [] { return double((TrustedClock::CalendarDay() + 4) % 7); });  // 1970 began with a Thursday
    AddMoment(Now, NowUtc, TrustedClock::NowUnixSeconds);
    AddMoment(FirstLaunch, FirstLaunchUtc, [] { return Service<SettingsValues>().firstLaunchSeconds.Value(); });
    Both(
        TimeOfDay, [] { return double(TrustedClock::LocalMs() / 1000 % day); },
        [] { return DateText(TrustedClock::LocalMs() / 1000).substr(11); },
        [](const std::string& time) { return std::fmod(UtcDate("2000-01-01T" + time), day); });
}

// The program and its machine.
static double VersionNumber(const std::string& version) { return AppBootstrap::ParseVersionNumber(version); }
static VersionInfo FirstData() {
    VersionInfo version;
    if (const std::string& text = Service<SettingsValues>().firstResourceVersion; !text.empty()) version.Parse(text);
    return version;
}

static void AddProgram() {
    Text(Program, [] { return App::GetSdkSettings().name; });
    Text(SettingsName, App::GetSettingsName);
    Text(Identifier, [] { return Service<Application>().settings.identifier; });
    Text(SettingsVersion, [] { return App::GetAppVersion(); });
    Text(Channel, [] { return App::GetServiceSettingText(); });
    Both(
        Version, AppBootstrap::GetVersionCode, [] { return Application::Version(); }, VersionNumber);
    Both(
        FirstVersion, [] { return VersionNumber(Service<SettingsValues>().firstAppVersion); },
        [] { return Service<SettingsValues>().firstAppVersion.Value(); }, VersionNumber);
    Both(
        DataVersion, [] { return ResourceVersion::get_Current().major; },
        [] { return ResourceVersion::get_Current().text; }, nullptr);
    Both(
        FirstDataVersion, [] { return FirstData().major; }, [] { return FirstData().text; }, nullptr);
}

static void AddDevice() {
    Number(Online, [] { return double(Application::IsOnline()); });
    Number(IsDesktop, [] { return 1.0; });
    Number(IsPhone, [] { return 0.0; });
    Text(Country, App::GetCountryCode);
    Text(Language, Application::Language);
    Text(DeviceName, Application::DeviceName);
    Text(DeviceModel, Application::DeviceModel);
    Text(System, Application::SystemText);
    Number(MemoryMegabytes, [] { return double(Application::MemoryMegabytes()); });
    Number(ProcessorMegahertz, [] { return double(Application::ProcessorMegahertz()); });
    Number(SystemVersion, [] { return double(App::GetOsVersionNumber()); });
    Number(DeviceNumber, [] { return double(App::GetDeviceModelNumber()); });
}

void ConditionEvaluator::BuiltIns() {
    for (const auto add : {AddPlayer, AddPlayTime, AddTiers, AddTime, AddProgram, AddDevice}) add();
}
