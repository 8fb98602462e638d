#pragma once

#include "engine/base/services.h"

#include <string>
#include <vector>

// How the publisher's services know this game: assets/sdk_settings.json, and over it the section "publisher" of
// servers.json, which has what nobody else shall see.
struct SdkSettings {
    // What the ad network calls our places for ads. Those of one kind take turns.
    std::vector<std::string> bannerAdUnitIds, interstitialAdUnitIds, videoAdUnitIds, rewardedInterstitialAdUnitIds,
        openAdUnitIds;
    int autoRequestInterval = 120;  // seconds

    std::string iosAdmobId, appleAppId, iosUmengAppKey, iosPangleAppId;
    std::string iosFacebookAppId, iosFacebookName = "Lumbrook", iosFacebookClientToken;
    std::string iosGameId, iosGameSecret;  // the secret signs requests, and stands in no log line and in no save
    std::string initialisationVector = "0000000000000000";  // as in framework/settings.json
    std::string androidAdmobId, androidUmengAppKey, androidPangleAppId;
    std::string androidFacebookAppId, androidFacebookName = "Lumbrook", androidGameId, androidGameSecret;
    std::string googleServicesId, umengChannel = "desktop";
};

class SdkSettingsAsset {
public:
    static const SdkSettings* Load();  // null when there is none

private:
    SdkSettings settings;
    bool isLoaded = false;
};
