#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/shop/shop_cards.h"

// Panels 48, 49, 50 and 60 show the offer of the hour.
class ProductOfferPanel : public BasePanel {
public:
    int product = 0;  // 200 to 206
    std::string name, text;
    std::string hero;  // his picture, when he is what is offered
    std::vector<RewardCell> cells;
    Price price;
    int formerPrice = 0;
    float discount = 0;
    int seconds = 0;  // left; 0: its time is over, but not for those who are looking at it

    void OnEnter() override;
    void Refresh() override;
    void Buy();
};
