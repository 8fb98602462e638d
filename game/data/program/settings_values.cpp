#include "game/data/program/settings_values.h"
#include "engine/system/application.h"
#include "game/data/program/app.h"
#include "game/data/program/app_config.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"
#include "game/save/keyed_value.h"

#include <random>

template <class T>
static std::vector<T> ReadThresholds(const JsonField& field) {
    auto numbers = Shortcuts::Parse<std::vector<T>>(field.ToStringValue());
    if (numbers.size() != 4) numbers.clear();
    return numbers;
}

void SettingsValues::SetUp() {
    const JsonField config = AppConfigJson::Get("settings");
    if (config.get_IsNull()) Log("config.json: there are no settings");
    playTimeThresholds = ReadThresholds<float>(config.Get("playTimeThresholds"));
    countThresholds = ReadThresholds<int>(config.Get("countThresholds"));
    dayThreshold = config.Get("dayThreshold").ToInt();
    loginMode = config.Get("loginMode").ToInt();
    Service<TrustedClock>().onSynced.Add({}, [this] { CountActiveDay(); });
    CountStart();
}

static std::string GenerateId() {
    std::random_device chance;  // not that of the game, which stays the same for a seed
    const std::uint64_t guid = std::uint64_t{chance()} << 32 | chance();
    return fmt::format("L{}{}{}", App::GetServiceSettingText(), 1000 + chance() % 9000, guid);
}

void SettingsValues::CountStart() {
    if (!Service<Application>().settings.goesOn || launchCount == 0) launchCount = launchCount + 1;
    if (generatedId.Value().empty()) generatedId = GenerateId();
    if (markDay == 0) markDay = TrustedClock::TodayIndex() - 1;
    const std::int64_t now = TrustedClock::NowUnixSeconds(), tomorrow = now + 86400;
    if (firstLaunchSeconds == 0 || firstLaunchSeconds > tomorrow) firstLaunchSeconds = now;
    if (firstAppVersion.Value().empty()) firstAppVersion = Application::Version();
    const VersionInfo& resources = ResourceVersion::get_Current();
    if (firstResourceVersion.Value().empty() && resources.HasVersion()) firstResourceVersion = resources.text;

    DailyRollover();
    // Play time is saved every 15 s, the day's start at once. So after a crash the latter may be ahead.
    const double lost = dayStartPlayTime - PerFrameCallbacker::get_PlayTimeSeconds();
    if (lost > 0 && lost <= 15) PerFrameCallbacker::AddPlayTime(lost);
}

void SettingsValues::CountActiveDay() {
    const int today = TrustedClock::TodayIndex();
    if (previousActiveDay == 0) previousActiveDay = today;
    if (TrustedClock::Mended(lastActiveDay) >= today) return;
    if (lastActiveDay != 0) previousActiveDay = int(lastActiveDay);
    lastActiveDay = today;
}

void SettingsValues::DailyRollover() {
    if (TrustedClock::Mended(dayStartDay) >= TrustedClock::TodayIndex()) return;
    dayStartDay = TrustedClock::TodayIndex();
    dayStartPlayTime = PerFrameCallbacker::get_PlayTimeSeconds();
}

double SettingsValues::GetPlaySecondsToday() {
    SettingsValues& values = Service<SettingsValues>();
    values.DailyRollover();
    return std::max(0.0, PerFrameCallbacker::get_PlayTimeSeconds() - values.dayStartPlayTime);
}

static std::optional<SettingsValues::Account> FindAccount() {
    const SettingsValues& values = Service<SettingsValues>();
    return values.findAccount ? values.findAccount(SettingsValues::GetLoginMode()) : std::nullopt;
}

std::string SettingsValues::GetPlayerId() {
    const auto account = FindAccount();
    return account ? account->id : Service<SettingsValues>().generatedId;
}

std::string SettingsValues::GetDisplayName() {
    const auto account = FindAccount();
    return account ? account->name : Service<SettingsValues>().generatedId.Value().substr(0, 7);
}

std::string SettingsValues::GetCombinedId() {
    const std::string local = Service<SettingsValues>().generatedId, player = GetPlayerId();
    return player == local ? local : local + '/' + player;
}

static int DaysBetween(int earlier, int later) { return std::max(0, later - earlier - 1); }

int SettingsValues::GetDaysBetweenStoredDays() {
    const SettingsValues& values = Service<SettingsValues>();
    return DaysBetween(values.previousActiveDay, values.lastActiveDay);
}

void SettingsValues::MarkDay(int dayIndex, int daysSinceFirst) {
    SettingsValues& values = Service<SettingsValues>();
    values.markDay = TrustedClock::TodayIndex();
    if (values.firstMarkDayIndex == 0) values.firstMarkDayIndex = dayIndex;
    if (values.firstMarkDaysSinceFirst == 0) values.firstMarkDaysSinceFirst = daysSinceFirst;
}

int SettingsValues::GetDaysSinceMarkDay() {
    return DaysBetween(TrustedClock::Mended(Service<SettingsValues>().markDay), TrustedClock::TodayIndex());
}

// Which threshold has been reached, counted from `first` on; 0: none.
template <class T>
static int Tier(const std::vector<T>& thresholds, double amount, int first) {
    for (int k = static_cast<int>(thresholds.size()) - 1; k >= 0; --k)
        if (thresholds[k] <= amount) return first + k;
    return 0;
}

int SettingsValues::GetPlayTimeTier() {
    return Tier(Service<SettingsValues>().playTimeThresholds, PerFrameCallbacker::get_PlayTimeSeconds() / 60, 20);
}

int SettingsValues::GetCountTier(int count) { return Tier(Service<SettingsValues>().countThresholds, count, 10); }

int SettingsValues::GetTier(int count, int dayIndex) {
    if (const int tier = GetPlayTimeTier()) return tier;
    if (const int tier = GetCountTier(count)) return tier;
    const int threshold = Service<SettingsValues>().dayThreshold;
    return threshold > 0 && dayIndex > threshold ? 1 : 0;
}
