#pragma once

#include "framework/platform/ad_network.h"

namespace Brindlekit {

// One banner: loads it, and has the game show it.
class AdBannerVC : public std::enable_shared_from_this<AdBannerVC> {
public:
    enum Event { Failed, Received, Tapped, Impression };

    std::string adUnitID, adNeworkName;
    Rectangle frame;
    std::function<void(int event, const std::string& text)> callBackBlock;
    std::function<void(const AdValue&)> krPaidEventHandler;

    void startLoadAd();  // again when the window changes its size
    void Hide();

private:
    void Loaded(const std::shared_ptr<LoadedAd>& ad, const std::string& reason);
    bool isHidden = false;
};

}
