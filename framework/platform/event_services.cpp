#include "framework/platform/event_services.h"
#include "framework/core/kit.h"

#include <fmt/format.h>

namespace Brindlekit {

static const char* NameOf(EventServices::Service service) {
    static constexpr const char* names[] = {"Umeng", "Firebase", "AppsFlyer", "Facebook"};
    return names[static_cast<int>(service)];
}

static std::string WithoutIds(Json parameters) {  // logs are passed on
    for (const char* each : {"clientuserid", "AppsFlyerID", "IDFA"}) parameters.erase(each);
    return WriteJson(parameters);
}

void EventServices::Send(Service service, const std::string& event, const Json& parameters, std::optional<double> sum) {
    const std::string value = sum ? fmt::format(" {:g}", *sum) : "";
    LogDebug(fmt::format("{}: {}{} {}", NameOf(service), event, value, WithoutIds(parameters)));
}

void EventServices::Purchase(double amount, const std::string& currency, const Json& parameters) {
    LogDebug(fmt::format("Facebook: purchase {:g} {} {}", amount, currency, WithoutIds(parameters)));
}

void EventServices::Start(Service service, const std::string&, const std::string& channel) {
    LogDebug(fmt::format("{}: started {}", NameOf(service), channel));
}

void EventServices::BecameActive() { LogDebug("Facebook: the program is active"); }

std::string EventServices::IntegrationId() const { return TheKit().defaults.GetId("UmengID"); }

void EventServices::Fetch(std::function<void(const std::optional<Json>&)> done) {
    const Json values = TheKit().settings.value("remoteValues", Json::object());
    TheKit().timers.After(0, [=] { done(values); });
}

}
