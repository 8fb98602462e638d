#pragma once

#include "game/services/sdk_bridge.h"

// The same operations for another platform. It would hand each to an object there, with its arguments in boxes; here it logs
// the name alone, since one of the arguments is a secret.
class SdkBridgeAndroid {
public:
    using Text = SdkBridge::Text;
#define ENTRY(result, facade, entry, parameters, arguments, ask) static result facade parameters;
#define API_ENTRY(...)
#include "game/services/native/entries.h"

    using Box = Value::List;
    static void Call(const std::string& target, const std::string& method, const Box& arguments);
};

// The publisher's web API there.
class SdkServicesAndroid {
public:
    using Text = SdkBridge::Text;
#define API_ENTRY(result, facade, entry, parameters, arguments, ask) static result facade parameters;
#include "game/services/native/entries.h"
};

// And for no platform at all: what a show does is told one frame after the other, as if there had been one. The web API is
// asked by SdkServicesLocal.
class SdkBridgeDefault {
public:
    using Text = SdkBridge::Text;
#define ENTRY(result, facade, entry, parameters, arguments, ask) static result facade parameters;
#define API_ENTRY(...)
#include "game/services/native/entries.h"
};
