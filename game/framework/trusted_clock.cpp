#include "game/framework/trusted_clock.h"
#include "engine/system/application.h"
#include "engine/system/web_request.h"
#include "game/framework/per_frame_callbacker.h"

#include <fmt/format.h>

#include <charconv>
#include <ctime>

static constexpr float retrySeconds = 3;
static constexpr float saveSeconds = 10;
static constexpr std::int64_t toleranceMs = 10'000;  // a machine that is this close to the service is right

static std::int64_t DeviceMs() { return std::llround(Service<Clock>().date * 1000); }

static std::int64_t MeasureUtcOffset() {
    const std::time_t now = DeviceMs() / 1000;
    std::tm local{};
    localtime_r(&now, &local);
    return local.tm_gmtoff * 1000;
}

void TrustedClock::SetUp() {
    baseMs = DeviceMs();
    uptime.Start();
    localUtcOffsetMs = MeasureUtcOffset();
    player.Follow(baseMs);
    Service<PerFrameCallbacker>().onFrame.Add({}, [this] { Tick(); });
    Service<Application>().onPause.Add({}, [this](bool paused) {
        if (paused) return;
        const auto measure = [this] { localUtcOffsetMs = MeasureUtcOffset(); };
        PerFrameCallbacker::Post(measure);  // summer time may have begun; only then the machine's date is that of today
        RequestSync();
    });
}

void TrustedClock::EnableSync(std::vector<std::string> timeUrls) {
    TrustedClock& clock = Service<TrustedClock>();
    clock.syncEnabled = true;
    std::erase(timeUrls, "");
    clock.timeUrls = std::move(timeUrls);
}

std::int64_t TrustedClock::NowUnixMs() {
    const TrustedClock& clock = Service<TrustedClock>();
    return clock.baseMs + clock.uptime.ElapsedMilliseconds();
}

void TrustedClock::SaveNow() {
    if (!IsSynced()) return;
    Service<TrustedClock>().saveCountdown = saveSeconds;
    Service<TrustedClock>().player.Keep(NowUnixMs());
}

void TrustedClock::Tick() {
    const float delta = Service<Clock>().unscaledDelta;
    saveCountdown -= delta;
    if (saveCountdown <= 0) SaveNow();
    const bool isCorrected = timeUrls.empty() && std::abs(DeviceMs() - NowUnixMs()) > toleranceMs;
    if (synced && isCorrected) RequestSync();  // without a battery, machines get their date some time after they start
    if (synced || syncing) return;
    retryCountdown -= delta;
    if (retryCountdown > 0) return;
    retryCountdown = retrySeconds;
    RequestSync();
}

void TrustedClock::RequestSync() {
    TrustedClock& clock = Service<TrustedClock>();
    if (!clock.syncEnabled || std::exchange(clock.syncing, true)) return;
    if (!clock.timeUrls.empty()) return clock.Ask(0);
    PerFrameCallbacker::Post([&clock] {
        clock.Accept(DeviceMs());
        clock.EndSync();
    });
}

// "1700000000.1234" or with a blank: seconds since 1970, and a fraction.
static std::optional<std::int64_t> ParseTime(const std::string& text) {
    constexpr std::int64_t year9999 = 253'402'300'799;
    std::int64_t seconds = 0;
    const char* end = text.data() + text.size();
    const auto [point, error] = std::from_chars(text.data(), end, seconds);
    if (error != std::errc() || point == end || (*point != '.' && *point != ' ')) return {};
    if (seconds <= 0 || seconds > year9999) return {};
    std::int64_t ms = 0;
    int unit = 100;
    for (const char* digit = point + 1; digit < end && *digit >= '0' && *digit <= '9'; ++digit, unit /= 10)
        ms += (*digit - '0') * unit;
    return seconds * 1000 + ms;
}

static bool IsSameDay(std::int64_t one, std::int64_t other) { return std::abs(one - other) <= TrustedClock::dayMs; }

bool TrustedClock::IsLikely(std::int64_t serverMs) const {
    return IsSameDay(serverMs, DeviceMs()) || IsSameDay(serverMs, player.LatestDate());
}

// A service whose time nobody expects counts only when the next one agrees.
void TrustedClock::Ask(std::size_t service, std::int64_t doubtful) {
    const int timeout = service == 0 ? 12 : 8;
    const std::int64_t asked = UptimeClock::NowMs();
    WebRequests::Send({}, {.url = timeUrls[service], .timeoutSeconds = timeout}, [=, this](const WebAnswer& answer) {
        const bool hasSlept = UptimeClock::NowMs() - asked > timeout * 1000;  // the machine; so the answer is old
        if (answer.IsOk() && hasSlept) return Ask(service, doubtful);
        const auto time = answer.IsOk() ? ParseTime(answer.body) : std::nullopt;
        const bool isTime = time && (IsLikely(*time) || IsSameDay(*time, doubtful));
        if (isTime) Accept(*time);
        else if (answer.IsOk() && !time) Log(fmt::format("time service: this is no time: {:.40}", answer.body));
        else if (service + 1 < timeUrls.size()) return Ask(service + 1, time.value_or(0));
        EndSync();
    });
}

void TrustedClock::EndSync() {
    syncing = false;
    for (const auto& callback : std::exchange(waiting, {})) Guard(nullptr, "trusted clock", callback);
}

void TrustedClock::Accept(std::int64_t serverMs) {
    const std::int64_t deviceMs = DeviceMs();
    baseMs = std::abs(serverMs - deviceMs) < toleranceMs ? deviceMs : serverMs;
    uptime.Restart();
    const auto shift = player.Trust(NowUnixMs());
    const bool isFirst = !std::exchange(synced, true);
    if (shift) onPutRight.Send(*shift);
    if (isFirst) onSynced.Send();
}

bool TrustedClock::Mend(int& day) {
    const PlayerTime& player = Service<TrustedClock>().player;
    const int today = TodayIndex();
    const int latest = DayOf(player.LeapBack()) == today ? today : today + 1;  // a traveller may have seen tomorrow
    if (day <= latest) return false;
    const int next = DayOf(player.LeapFrom()) + 1, leftOut = DayOf(player.LeapAhead()) - next;
    day = std::min(std::max(day - leftOut, next), today);
    return true;
}

int TrustedClock::Mended(SavedValue<int>& day) {
    if (Mend(day.Value())) day.Save();
    return day;
}

void TrustedClock::RunWhenSynced(std::function<void()> callback, bool requestSync) {
    if (!IsSynced() && requestSync) RequestSync();
    if (IsSynced() || !IsSyncing()) callback();
    else Service<TrustedClock>().waiting.push_back(std::move(callback));
}
