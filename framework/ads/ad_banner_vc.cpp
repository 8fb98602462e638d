#include "framework/ads/ad_banner_vc.h"
#include "framework/core/kit.h"
#include "framework/tools_manager.h"

namespace Brindlekit {

void AdBannerVC::startLoadAd() {
    Shared<AdNetwork>().Load(adUnitID, [banner = weak_from_this()](const auto& ad, const std::string& reason) {
        if (const auto self = banner.lock(); self && !self->isHidden) self->Loaded(ad, reason);
    });
}

void AdBannerVC::Hide() {
    isHidden = true;
    Unitls::getRootViewController()->HideBanner();
}

void AdBannerVC::Loaded(const std::shared_ptr<LoadedAd>& ad, const std::string& reason) {
    if (!ad) {
        callBackBlock(Failed, reason);
        return;
    }
    Unitls::getRootViewController()->ShowBanner(ad->unitId, frame, Outlive([banner = weak_from_this()] {
                                                    if (const auto self = banner.lock())
                                                        self->callBackBlock(Tapped, "");
                                                }));
    callBackBlock(Received, "");
    adNeworkName = ad->network;
    callBackBlock(Impression,
                  WriteJson({{"adUnitId", ad->unitId}, {"responseId", ad->responseId}, {"network", ad->network}}));
    krPaidEventHandler(Shared<AdNetwork>().Earned(*ad));
}

}
