#include "game/services/sdk_settings.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"

const SdkSettings* SdkSettingsAsset::Load() {
    SdkSettingsAsset& asset = OnDemand<SdkSettingsAsset>();
    if (asset.isLoaded) return &asset.settings;
    Assets& assets = Service<Assets>();
    for (const char* file : {"sdk_settings.json", "sdk_settings.servers.json"}) {
        if (!assets.Has(file)) continue;
        assets.LoadInto(asset.settings, file);
        asset.isLoaded = true;
    }
    if (!asset.isLoaded) return nullptr;
    LogNote("services: the settings are read");
    return &asset.settings;
}
