#include "framework/ads/dw_rewarded_video.h"
#include "framework/core/kit.h"
#include "framework/tools_manager.h"

namespace Brindlekit {

void DwRewardedVideo::loadRewardedVideoAdWithAdUnitID(const std::string& unitId, const std::shared_ptr<LoadedAd>& ad) {
    if (unitId.empty() || !ad) return;
    auto& all = Shared<DwRewardedVideo>().rewardedVideoAdManagers;
    std::erase_if(all, [&](const auto& each) { return each.first == unitId; });
    all.emplace_back(unitId, ad);
}

std::shared_ptr<LoadedAd> DwRewardedVideo::selectedRewardForAdUnitID(const std::string& unitId) {
    for (const auto& [id, ad] : Shared<DwRewardedVideo>().rewardedVideoAdManagers)
        if (id == unitId) return ad;
    return nullptr;
}

bool DwRewardedVideo::hasAdAvailableForAdUnitID(const std::string& unitId) {
    return CanPresent(selectedRewardForAdUnitID(unitId));
}

bool CanPresent(const std::shared_ptr<LoadedAd>& ad) {
    return ad && !ad->isUsed && Unitls::getRootViewController()->CanPresentAds();
}

}
