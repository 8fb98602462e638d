#include "game/services/accounts/install_identity.h"
#include "game/data/program/app.h"
#include "game/data/program/settings_values.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/online/switches/config_switches.h"
#include "game/services/ads/remote_config.h"
#include "game/services/analytics.h"

static constexpr auto numberEvent = "server_number", noticeEvent = "pending_notice";

static InstallIdentity& Identity() { return Service<InstallIdentity>(); }

void InstallIdentity::SetUp() {
    CheckDataVersion(true);
    ConfigSwitches::EnsureFetched(&Start, false);  // they know the player's number
}

bool InstallIdentity::CheckDataVersion(bool report) {
    const int version = ResourceVersion::get_BuiltIn().major;
    auto& last = Identity().dataVersion;
    if (last < version) last = version;
    if (last == version) return true;
    if (report)
        Log(fmt::format("{}: the save knows data {}, and this program has {}", SettingsValues::GetCombinedId(),
                        last.Value(), version));
    return false;
}

void InstallIdentity::Start() {
    InstallIdentity& identity = Identity();
    const bool isKnown = identity.pendingNotices.Value().Find(PendingNotice::ServerIsAhead);
    if (!isKnown && ConfigSwitches::GetSavedNumber() > 0) CheckDevice();
    if (!std::exchange(identity.processScheduled, true)) PerFrameCallbacker::AddTimer({}, &ProcessPending, false, 1);
}

void InstallIdentity::CheckDevice() {
    const std::string device = Application::DeviceId();
    InstallIdentity& identity = Identity();
    if (device == App::GetStoredDeviceId() || identity.handledDeviceIds.Value().contains(device)) return;
    if (std::exchange(identity.checkRunning, true)) return;
    RemoteConfig::Fetch(Service<SettingsValues>().generatedId, [device](std::optional<int> number) {
        Identity().checkRunning = false;
        if (number) OnServerNumber(device, *number);  // else the next start asks again
    });
}

void InstallIdentity::OnServerNumber(const std::string& device, int number) {
    InstallIdentity& identity = Identity();
    if (identity.serverNumber < number) {
        identity.serverNumber = number;
        Analytics::LogEvent(numberEvent, SettingsValues::GetCombinedId(), number);
    }
    const int ours = ConfigSwitches::GetSavedNumber();
    if (ours < number) AddPending({PendingNotice::ServerIsAhead, fmt::format("{} of {}", ours, number)});
    else MarkHandled(device);
}

void InstallIdentity::MarkHandled(const std::string& device) {
    Identity().handledDeviceIds.Value().insert(device);
    Identity().handledDeviceIds.Save();
}

// Notices.
static std::string KeyOf(int kind) { return fmt::format("{}.{}", kind, SettingsValues::GetPlayerId()); }

void InstallIdentity::AddPending(const PendingNotice& notice) {
    auto& pending = Identity().pendingNotices;
    pending.Value()[notice.kind] = notice;
    pending.Save();
    Analytics::LogEventParams(
        noticeEvent, {{"notice", KeyOf(notice.kind)}, {"text", SettingsValues::GetPlayerId() + '.' + notice.text}});
}

std::vector<PendingNotice> InstallIdentity::GetPending() {
    std::vector<PendingNotice> notices;
    for (const auto& [kind, notice] : Identity().pendingNotices.Value()) notices.push_back(notice);
    return notices;
}

bool InstallIdentity::IsDealtWith(const PendingNotice& notice) {
    const InstallIdentity& identity = Identity();
    if (notice.kind == PendingNotice::ServerIsAhead) return ConfigSwitches::GetSavedNumber() >= identity.serverNumber;
    return notice.kind != 0 && identity.pendingHandler && identity.pendingHandler(notice);
}

void InstallIdentity::ProcessPending() {
    std::vector<int> done;  // a handler's mistake ends this before anything is removed
    for (const PendingNotice& each : GetPending())
        if (IsDealtWith(each)) done.push_back(each.kind);
    if (done.empty()) return;
    auto& pending = Identity().pendingNotices;
    for (const int kind : done) {
        if (kind == PendingNotice::ServerIsAhead) MarkHandled(Application::DeviceId());
        Analytics::LogEventParams(noticeEvent, {{"notice", KeyOf(kind)}});
        pending.Value().Remove(kind);
    }
    pending.Save();
}
