#pragma once

#include "game/ui/base_panel.h"

struct RefillOffer {
    int amount = 5;
    bool byVideo = false;       // else for gems
    int price = 0, videos = 0;  // now, and left for today
};

// Energy, for gems that get more with every purchase of the day, or for a video.
class RefillPopup : public BasePanel {
public:
    std::vector<RefillOffer> offers;

    void Refresh() override;
    void Take(int offer);
};
