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
    Service<PerFrameCallbacker>().onFrame.Add({}, [this] { Tick(); });
    Service<Application>().onPause.Add({}, [](bool paused) {
        if (!paused) RequestSync();
    });
    if (savedTime == 0) savedTime = NowUnixMs();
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
    if (IsSynced()) Service<TrustedClock>().savedTime = NowUnixMs();
}

void TrustedClock::Tick() {
    const float delta = Service<Clock>().unscaledDelta;
    saveCountdown -= delta;
    if (synced && saveCountdown <= 0) {
        saveCountdown = saveSeconds;
        SaveNow();
    }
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

void TrustedClock::Ask(std::size_t service) {
    const int timeout = service == 0 ? 12 : 8;
    WebRequests::Send({}, {.url = timeUrls[service], .timeoutSeconds = timeout}, [=, this](const WebAnswer& answer) {
        if (!answer.IsOk() && service + 1 < timeUrls.size()) return Ask(service + 1);
        if (answer.IsOk()) Read(answer.body);
        EndSync();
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

void TrustedClock::Read(const std::string& answer) {
    if (const auto time = ParseTime(answer)) Accept(*time);
    else Log(fmt::format("time service: this is no time: {:.40}", answer));
}

void TrustedClock::EndSync() {
    syncing = false;
    for (const auto& callback : std::exchange(waiting, {})) Guard(nullptr, "trusted clock", callback);
}

void TrustedClock::Accept(std::int64_t serverMs) {
    const std::int64_t deviceMs = DeviceMs();
    baseMs = std::abs(serverMs - deviceMs) < toleranceMs ? deviceMs : serverMs;
    uptime.Restart();
    if (!std::exchange(synced, true)) onSynced.Send();
}

void TrustedClock::RunWhenSynced(std::function<void()> callback, bool requestSync) {
    if (!IsSynced() && requestSync) RequestSync();
    if (IsSynced() || !IsSyncing()) callback();
    else Service<TrustedClock>().waiting.push_back(std::move(callback));
}
