#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_video_offer.h"

struct CounterOptionView {
    int refill = 0;  // of tables/refills.json
    int energy = 0;
    RewardVideoOffer::Pay pay = RewardVideoOffer::Pay::Gems;
    int left = 0;  // today, of those for a video
    Price price;
};

// Panel 19 brings energy at once.
class CounterBadge : public BasePanel {
public:
    std::vector<CounterOptionView> options;
    bool isOffline = false;  // nobody knows what day it is, so what is counted by days has to wait
    int energy = 0, mostEnergy = 0;

    void Refresh() override;
    void Take(int option);
};
