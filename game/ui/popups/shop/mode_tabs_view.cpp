#include "game/ui/popups/shop/mode_tabs_view.h"

void ModeTabsView::Refresh() {
    static constexpr const char* captions[] = {"shop_gems", "shop_coins", "shop_dice"};
    caption = captions[page - 1];
    if (page == 1) cards = GemPackCards();
    else cards = ExchangeCards(page == 2 ? ItemIds::Coins : ItemIds::Die);
}
