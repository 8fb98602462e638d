#include "framework/platform/ad_network.h"
#include "framework/core/kit.h"

#include <algorithm>

namespace Brindlekit {

static Json AdSettings(const char* name, const Json& otherwise) {
    return TheKit().settings.value("ads", Json::object()).value(name, otherwise);
}

void AdNetwork::Start(std::function<void()> done) { TheKit().timers.After(0, std::move(done)); }

void AdNetwork::Load(const std::string& unitId, Loaded loaded) {
    TheKit().timers.After(0.5, [=] {
        const Json failing = AdSettings("failing", Json::array());
        if (unitId.empty() || std::ranges::find(failing, Json(unitId)) != failing.end())
            loaded(nullptr, "there is no ad for " + unitId);
        else
            loaded(
                std::make_shared<LoadedAd>(LoadedAd{.unitId = unitId, .network = "Brindlekit", .responseId = MakeId()}),
                "");
    });
}

AdValue AdNetwork::Earned(const LoadedAd&) const { return {.value = AdSettings("earns", 0)}; }

}
