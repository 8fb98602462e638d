/*
 * Loads one banner ad and has the root view controller show it. startLoadAd asks the ad network,
 * and Loaded takes the answer, shows the ad where Place puts it and tells the owner through the
 * two handlers. Both handlers and adUnitID have to be set before the first load, and the banner
 * must be held by a shared_ptr for its weak pointers to work.
 */
#include "framework/ads/ad_banner_vc.h"
#include "framework/core/kit.h"
#include "framework/tools_manager.h"

namespace Brindlekit {

static Rectangle Window() { return {.width = TheKit().options.width, .height = TheKit().options.height}; }

AdBannerVC::AdBannerVC(const Rectangle& frame) : frame(frame), window(Window()) {}

void AdBannerVC::startLoadAd() {
    // The answer carries the number of its request, so after two quick calls only the second
    // answer is used.
    const auto loaded = [banner = weak_from_this(), load = ++loads](const auto& ad, const std::string& reason) {
        const auto self = banner.lock();
        if (self && !self->isHidden && self->loads == load) self->Loaded(ad, reason);
    };
    Shared<AdNetwork>().Load(adUnitID, loaded);
}

// What stood at an edge, or in the middle, stands there in a window of any size.
Rectangle AdBannerVC::Place() const {
    // A 320 wide banner at x 240 in an 800 wide window had 480 of room. At 1280 the room is 960,
    // so x becomes 240 * 960 / 480 = 480, still the middle.
    const auto move = [](double start, double roomThen, double room) {
        return roomThen > 0 ? start * room / roomThen : start;
    };
    const Rectangle now = Window();
    return {.x = move(frame.x, window.width - frame.width, now.width - frame.width),
            .y = move(frame.y, window.height - frame.height, now.height - frame.height),
            .width = frame.width,
            .height = frame.height};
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
    Unitls::getRootViewController()->ShowBanner(ad->unitId, Place(), Outlive([banner = weak_from_this()] {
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
