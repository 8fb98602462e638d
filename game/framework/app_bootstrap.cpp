#include "game/framework/app_bootstrap.h"
#include "engine/system/application.h"
#include "engine/system/input.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"
#include "game/save/save_archive.h"

#include <openssl/evp.h>

#include <array>
#include <cstdio>
#include <filesystem>

namespace fs = std::filesystem;

void AppBootstrap::SaveOnPause() {
    for (const auto save : {&TrustedClock::SaveNow, &PerFrameCallbacker::SavePlayTime, &SaveStore::FlushIndex})
        Guard(nullptr, "save", save);
}

double AppBootstrap::GetPlayTimeSeconds() { return PerFrameCallbacker::get_PlayTimeSeconds(); }

void AppBootstrap::LoadAll() { Application::Restart(); }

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

bool AppBootstrap::IsNewer(const std::string& version, const std::string& than) { return Parts(version) > Parts(than); }

static constexpr auto versionKey = "app_version";

bool AppBootstrap::CheckVersionCode() {
    SavedValue<std::string> latest{versionKey};
    if (IsNewer(latest, Application::Version())) return false;
    if (latest.Value() != Application::Version()) latest = Application::Version();
    return true;
}

std::optional<std::string> AppBootstrap::VersionOf(std::string_view archive) {
    return SaveArchive::ReadFrom(archive, versionKey);
}

bool AppBootstrap::CanPlay(std::string_view archive) {
    const auto version = VersionOf(archive);
    return version && !IsNewer(*version, Application::Version());
}

std::string AppBootstrap::SelectVersionText(const std::string& text) {
    std::string chosen = text;
    if (text.find("byVersion") == text.npos) return chosen;
    for (const Value& entry : SplitText(text, ';')) {
        const Value::List parts = SplitText(entry.As<std::string>(), ':');
        if (parts.size() != 2) continue;
        const auto version = parts[0].As<std::string>(), value = parts[1].As<std::string>();
        if (version == Application::Version()) return value;
        if (version == "default") chosen = value;
    }
    return chosen;
}

void AppBootstrap::SetDebugLog(bool on) {
    if (!on) LogNote("The debug log is off.");
    debugLog = on;
    if (on) LogNote("The debug log is on.");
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

std::string AppBootstrap::Md5Hex(std::string_view bytes, bool capitals) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr))
        throw std::runtime_error("this machine has no MD5");
    return fmt::format(fmt::runtime(capitals ? "{:02X}" : "{:02x}"), fmt::join(digest, digest + size, ""));
}

bool AppBootstrap::CopyDirectory(const std::string& source, const std::string& target, bool overwrite,
                                 std::vector<std::string>* copied) {
    if (!fs::exists(source)) return true;
    const auto existing = overwrite ? fs::copy_options::overwrite_existing : fs::copy_options::skip_existing;
    return Guard(nullptr, "copy of a folder", [&] {
        fs::create_directories(target);
        for (const auto& each : fs::recursive_directory_iterator(source)) {
            const fs::path place = target / fs::relative(each, source);
            if (each.is_directory()) fs::create_directories(place);
            else if (fs::copy_file(each, place, existing) && copied) copied->push_back(each.path());
        }
    });
}
