#pragma once

#include "game/services/sdk_bridge.h"

// The publisher's web API without his library: the game asks its server by itself. Whoever listens to SdkServicesCallbacks
// can't tell who has answered.
class SdkServicesLocal {
public:
    using Text = SdkBridge::Text;
#define API_ENTRY(result, facade, entry, parameters, arguments, ask) static result facade parameters;
#include "game/services/native/entries.h"

    // As the library says it: {"Code":200,"Data":"..."}, or 4000 with what went wrong. The kind is RequestManager::Code.
    static std::string BuildResponse(int kind, const Value& data);
};
