#include "game/ui/popups/shop/shop_item_view.h"
#include "game/data/tables/localization.h"
#include "game/progress/shop/gem_exchange.h"
#include "game/ui/popups/rewards/fly_reward.h"
#include "game/ui/popups/shop/names.h"

void ShopItemView::Show(int newOffer) { offer = newOffer; }

void ShopItemView::Refresh() {
    const ExchangeRow& row = DataTable<ExchangeRow>::Need(offer);
    cell = ItemCell(row.item, row.amount);
    price = Price::Of(ItemIds::Gems, row.gems);
    question =
        Localization::Fill(row.item == ItemIds::Coins ? Texts::swapForCoins : Texts::swapForDice, row.amount, row.gems);
}

void ShopItemView::Swap() {
    if (!ExchangeGems(offer)) return;  // the player has been told why
    FlyReward::Show(cell.item, cell.count);
    CloseTop();
}
