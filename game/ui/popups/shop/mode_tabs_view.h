#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/shop/shop_cards.h"

// Panel 64, where the player gets what he lacks: gems for coins, coins and dice for gems.
class ModeTabsView : public BasePanel {
public:
    int page = 1;
    std::string caption;          // text key
    std::vector<ShopCard> cards;  // of this page

    void Refresh() override;
};
