#pragma once

#include "engine/base/services.h"
#include "game/save/saved_value.h"

// What the server decides about ads. So far only what the player has decided.
class RemoteConfig {
public:
    static constexpr bool hasVideos = false;  // nobody shows any yet, so nothing may ask for one

    static bool get_AdsRemoved() { return Service<RemoteConfig>().adsRemoved; }
    static void SetAdsRemoved(bool removed) { Service<RemoteConfig>().adsRemoved = removed; }

private:
    SavedValue<bool> adsRemoved{"ads_removed"};
};
