#include "game/framework/app_bootstrap.h"
#include "engine/system/application.h"
#include "engine/system/input.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"

#include <array>
#include <cstdio>

void AppBootstrap::SaveOnPause() {
    for (const auto save : {&TrustedClock::SaveNow, &PerFrameCallbacker::SavePlayTime, &SaveStore::FlushIndex})
        Guard(nullptr, "save", save);
}

int AppBootstrap::ParseVersionNumber(const std::string& version) {
    std::string digits;
    for (const char each : version)
        if (each >= '0' && each <= '9') digits += each;
    const int number = digits.empty() ? 0 : Value(digits).As<int>();
    return number < 10000 ? number : number / 100;
}

int AppBootstrap::GetVersionCode() { return ParseVersionNumber(Application::Version()); }

static auto Parts(const std::string& version) {
    std::array<int, 4> parts{};
    std::sscanf(version.c_str(), "%d.%d.%d.%d", &parts[0], &parts[1], &parts[2], &parts[3]);
    return parts;
}

bool AppBootstrap::CheckVersionCode() {
    SavedValue<std::string> latest{"app_version"};
    if (Parts(latest) > Parts(Application::Version())) return false;
    if (latest.Value() != Application::Version()) latest = Application::Version();
    return true;
}

void AppBootstrap::SetDebugLog(bool on) {
    debugLog |= on;
    LogNote(on ? "The debug log is on." : "The debug log is off.");
    debugLog = on;
}

namespace {
struct DebugLogToggle {
    double lastPress = 0;
    int step = 0;

    void Step() {
        if (!Input::WentDown("Escape")) return;
        const double now = Service<Clock>().unscaledTime;
        step = now - std::exchange(lastPress, now) < 0.5 ? step + 1 : 1;
        if (step < 3) return;
        *this = {};
        AppBootstrap::SetDebugLog(!debugLog);
    }
};
}  // namespace

void AppBootstrap::ScheduleDebugLogOff(float seconds) {
    const auto switchOff = [] {
        SetDebugLog(false);
        Service<PerFrameCallbacker>().onFrame.Add({}, [toggle = DebugLogToggle()]() mutable { toggle.Step(); });
    };
    PerFrameCallbacker::AddTimer({}, switchOff, false, seconds);
}
