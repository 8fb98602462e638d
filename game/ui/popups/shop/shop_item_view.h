#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Panel 25 asks whether so many gems may become coins or dice.
class ShopItemView : public BasePanel {
public:
    int offer = 1;  // of tables/exchange_offers.json
    std::string question;
    RewardCell cell;
    Price price;

    void Show(int newOffer);
    void Refresh() override;
    void Swap();
};
