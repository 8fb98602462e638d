#include "game/ui/popups/shop/shop_cards.h"
#include "game/data/tables/localization.h"
#include "game/progress/names.h"
#include "game/progress/shop/gem_exchange.h"
#include "game/progress/shop/shop_chests.h"
#include "game/progress/shop/shop_products.h"
#include "game/ui/message_popup.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/reward_panels.h"
#include "game/ui/popups/shop/names.h"
#include "game/ui/popups/shop/shop_item_view.h"
#include "game/ui/popups/shop/shortage.h"

RewardCell ChestCell(int chest) { return CellsOf({{{}, RewardKind::Chest, chest, 1}})[0]; }

static Price PriceOf(int product) {
    const RewardEntry price = GetProductPrice(product);
    return Price::Of(price.kind == RewardKind::Coins ? ItemIds::Coins : ItemIds::Gems, price.count);
}

ShopCard ProductCard(int product) {
    const ProductRow& row = DataTable<ProductRow>::Need(product);
    const int named = product > ShopProductId::GearBoxOfTier ? ShopProductId::GearBox : product;
    ShopCard card = {.product = product,
                     .name = fmt::format("product_{}", named),
                     .picture = row.picture,
                     .cells = CellsOf(GetProductContents(product)),
                     .price = PriceOf(product),
                     .formerPrice = row.chest > 0 ? GetChestPrice(ChestKind(row.chest)) : row.formerPrice};
    for (const RewardCell& each : CellsOf(row.privileges)) card.cells.push_back(each);
    if (row.chest > 0) card.cells.push_back(ChestCell(row.chest));
    if (card.cells.size() == 1) card.thing = card.cells[0];
    else
        card.thing = {.name = Localization::Get(card.name),
                      .about = Localization::Fill(fmt::format("product_text_{}", product), card.cells.at(0).label),
                      .picture = row.picture,
                      .ground = "tile_0"};
    return card;
}

std::vector<ShopCard> GemPackCards() {
    std::vector<ShopCard> cards;
    for (const auto& [product, row] : DataTable<ProductRow>::get_Rows())
        if (row.gems > 0)
            cards.push_back({.product = product,
                             .amount = row.gems,
                             .picture = row.picture,
                             .price = PriceOf(product),
                             .isDouble = !IsOwned(product)});
    return cards;
}

std::vector<ShopCard> ExchangeCards(int item) {
    std::vector<ShopCard> cards;
    for (const auto& [offer, row] : DataTable<ExchangeRow>::get_Rows())
        if (row.item == item)
            cards.push_back({.exchange = offer,
                             .amount = row.amount,
                             .picture = row.picture,
                             .price = Price::Of(ItemIds::Gems, row.gems)});
    return cards;
}

void ShowBought(const Rewards& given) {
    PanelManager::PushPanel<RewardListPanel>(PanelId::RewardList)
        .Show(given, Localization::Get(Texts::allYours), Localization::Get(Texts::thanks));
}

static void AskToBuy(const ShopCard& card) {
    const bool isGemPack = card.amount > 0;
    const std::string what = isGemPack
                                 ? Localization::Fill(Texts::gemPack, GetProductContents(card.product).at(0).count)
                                 : Localization::Get(card.name);
    const char* question = isGemPack ? Texts::buyForCoins : Texts::buyForGems;
    const auto buy = [product = card.product] {
        if (const auto given = BuyShopProduct(product)) ShowBought(*given);
    };
    MessagePopup::Ask(Localization::Fill(question, what, card.price.count), Texts::buyTitle, buy, Texts::buy);
}

void ShopCardView::Buy() {
    const ShopCard card = *static_cast<const ShopCard*>(gameObject.GetInParents<Row>()->StandsFor().data);
    const bool isGemPack = card.exchange == 0 && card.amount > 0;
    if (card.price.isDear && isGemPack) PanelManager::Refuse(Localization::Get(Texts::notEnoughCoins));
    else if (card.price.isDear) ShowShortage(ItemIds::Gems);
    else if (card.exchange > 0) PanelManager::PushPanel<ShopItemView>(PanelId::Exchange).Show(card.exchange);
    else AskToBuy(card);
}
