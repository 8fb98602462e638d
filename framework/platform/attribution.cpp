#include "framework/platform/attribution.h"
#include "framework/core/kit.h"

namespace Brindlekit {

void Attribution::Start() {
    if (std::exchange(isStarted, true)) return;
    Log("Korvane-AppsFlyerSDK Started");
    TheKit().timers.After(0, [this] {
        if (onConversionData) onConversionData({{"af_status", "Organic"}});
    });
}

std::string Attribution::DeviceId() const { return TheKit().defaults.GetId("AppsFlyerID"); }

}
