#pragma once

#include "framework/platform/ad_network.h"

namespace Brindlekit {

// The last rewarded video that was loaded for each unit. One that was shown stays, and can't be shown again.
class DwRewardedVideo {
public:
    static void loadRewardedVideoAdWithAdUnitID(const std::string& unitId, const std::shared_ptr<LoadedAd>& ad);
    static bool hasAdAvailableForAdUnitID(const std::string& unitId);
    static std::shared_ptr<LoadedAd> selectedRewardForAdUnitID(const std::string& unitId);

private:
    std::vector<std::pair<std::string, std::shared_ptr<LoadedAd>>> rewardedVideoAdManagers;
};

bool CanPresent(const std::shared_ptr<LoadedAd>& ad);  // from the view controller of the game

}
