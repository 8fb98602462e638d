#include "game/online/reports/install_tracker.h"
#include "engine/system/application.h"
#include "game/online/consent.h"
#include "game/online/handed_down.h"
#include "game/save/keyed_value.h"

static constexpr int patience = 8;

static InstallTracker& Tracker() { return Service<InstallTracker>(); }
static std::vector<std::string> Keys() {  // "the first|the second"
    return Shortcuts::Parse<std::vector<std::string>>(App::GetSdkSettings().trackerKey);
}

TrackerReply TrackerReply::Parse(const std::string& text) {
    const JsonField answer = JsonUtil::Parse(text);
    if (answer.get_IsNull()) return {.message = "this is no JSON"};
    return {.code = answer.Get("code").ToInt(), .message = answer.Get("message").ToStringValue()};
}

std::map<std::string, std::string> TrackerRegistration::ToParams() const {
    const auto& days = Service<HandedDown>().days;
    return {{"device", deviceId},
            {"type", std::to_string(typeCode)},
            {"second_type", std::to_string(secondCode)},
            {"system", Application::SystemText()},
            {"language", Application::Language()},
            {"extra", ""},
            {"day", std::to_string((days ? days().played : 0) - 1)}};
}

bool InstallTracker::IsEnabled() {
    return !Consent::Address(&AppSettingsRow::trackerUrl).empty() && Keys().size() >= 2;
}

void InstallTracker::Register(const TrackerRegistration& registration) {
    if (!IsEnabled() || IsRegistered() || std::exchange(Tracker().inFlight, true)) return;
    Send("register", registration.ToParams(),
         [=](const TrackerReply& reply) { Tracker().OnRegistered(registration, reply); });
}

void InstallTracker::OnRegistered(const TrackerRegistration& registration, const TrackerReply& reply) {
    constexpr int done = 1, doneBefore = 10031;
    inFlight = false;
    lastReply = reply;
    if (reply.code != done && reply.code != doneBefore) return;
    registered = true;
    deviceId = registration.deviceId;
    typeCode = registration.typeCode;
    ReportSessionStart();
}

void InstallTracker::Report(const std::string& path) {
    if (IsEnabled() && IsRegistered()) Send(path, {});
}

void InstallTracker::Send(const std::string& path, Parameters parameters,
                          std::function<void(const TrackerReply&)> done) {
    const Parameters all = AddCommonParams(std::move(parameters));
    const auto answer = [done = std::move(done)](const WebRequestHandle& handle) {
        if (done)
            done(handle.HasError() ? TrackerReply{.message = handle.ErrorText()} : TrackerReply::Parse(handle.body));
    };
    HttpClient(Consent::Address(&AppSettingsRow::trackerUrl))
        .Send({}, path, {all.begin(), all.end()}, answer, patience);
}

InstallTracker::Parameters InstallTracker::AddCommonParams(Parameters parameters) {
    parameters["key"] = Keys()[0];
    parameters["second_key"] = Keys()[1];
    if (IsRegistered()) {
        parameters["device"] = Tracker().deviceId;
        parameters["type"] = std::to_string(Tracker().typeCode);
    }
    return parameters;
}
