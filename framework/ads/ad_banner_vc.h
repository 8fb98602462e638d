#pragma once

#include "framework/platform/ad_network.h"

namespace Brindlekit {

// One banner: loads it, and has the game show it.
class AdBannerVC : public std::enable_shared_from_this<AdBannerVC> {
public:
    explicit AdBannerVC(const Rectangle& frame);
    enum Event { Failed, Received, Tapped, Impression };

    std::string adUnitID, adNeworkName;
    std::function<void(int event, const std::string& text)> callBackBlock;
    std::function<void(const AdValue&)> krPaidEventHandler;

    void startLoadAd();  // again when the window changes its size
    void Hide();

private:
    Rectangle Place() const;
    void Loaded(const std::shared_ptr<LoadedAd>& ad, const std::string& reason);

    const Rectangle frame, window;  // as they were when it was asked for
    int loads = 0;
    bool isHidden = false;
};

}
