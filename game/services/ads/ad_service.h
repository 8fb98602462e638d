#pragma once

#include "engine/base/services.h"
#include "game/services/ads/ad_units.h"

// Loads and shows ads through whoever serves them. The number of a provider stands with each place: 11 is the publisher's
// library, 4 is always ready, 1, 2 and 7 have nothing to show, and there are no others.
class AdService {
public:
    void SetUp();  // after the tables of RemoteConfig
    static void Init();

    static void CreateUnits(const AdPlacement& placement);
    static bool IsReady(const AdPlacement& placement);
    static void StartLoad(const AdPlacement& placement);
    static void Show(AdPlacement& placement);
    static void ShowFormat3(const AdPlacement& placement);  // nobody has any

    // An ad that comes by itself when the game starts or is back, if a list waits for that occasion.
    static void OnConfigLoaded();
    static void SetStartupShowEnabled(bool on) { Service<AdService>().startupShowEnabled = on; }
    static bool GetStartupShowEnabled() { return Service<AdService>().startupShowEnabled; }
    static bool IsAdsRemoved();
    static bool CheckAppVersion(int) { return true; }
    static void SetTestFlag(bool) {}

    // What providers report. The last two are handled in the next frame, so nobody is called within a call of his.
    static void OnUnitLoadStarted(const std::string& adUnitId);
    static void OnUnitLoadFinished(const std::string& adUnitId, bool startRetryWait);
    static void PostShown(int placementId);
    static void PostResult(int placementId, bool success);

    bool fullscreenShowing = false;

private:
    static void AskForStartupAd(float patience);
    static void ShowStartupAd(float patience);
    static AdKindRule* RuleOf(int kind);  // null: nobody

    OrderedMap<int, std::unique_ptr<AdKindRule>> rules;
    bool startupShowEnabled = true, startupShowPending = false;
};
