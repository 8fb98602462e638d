#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Panel 56: the month card. Whoever has none can get it, whoever has one finds today's gift, and in its last days it can
// go on.
class HomeActivityBanner : public BasePanel {
public:
    enum class Mode { Offer, Gift, Extend };

    Mode mode = Mode::Offer;
    bool claimedToday = false;
    int remainingDays = 0;
    int energy = 0;  // that there is room for
    std::vector<RewardCell> atOnce, gifts;
    Price price;
    int formerPrice = 0;  // 0: it costs what it always does

    void Refresh() override;
    void Claim();
    void Activate();
};
