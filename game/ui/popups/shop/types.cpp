#include "game/ui/popups/shop/agreement_panel.h"
#include "game/ui/popups/shop/counter_badge.h"
#include "game/ui/popups/shop/home_activity_banner.h"
#include "game/ui/popups/shop/mode_tabs_view.h"
#include "game/ui/popups/shop/product_offer_panel.h"
#include "game/ui/popups/shop/shop_item_view.h"
#include "game/ui/popups/shop/shop_panel.h"

static void RegisterShelves(Types& types) {
    types.Add<ShopCard>()
        .Fields<&ShopCard::name, &ShopCard::amount, &ShopCard::picture, &ShopCard::thing, &ShopCard::cells>()
        .Fields<&ShopCard::price, &ShopCard::formerPrice, &ShopCard::isDouble>();
    types.Add<ShopCardView>().Methods<&ShopCardView::Buy>();
    types.Add<ShopChest>()
        .Fields<&ShopChest::chest, &ShopChest::picture, &ShopChest::state, &ShopChest::wait, &ShopChest::isBest>()
        .Fields<&ShopChest::price, &ShopChest::formerPrice>();
    types.Add<ShopPanel, Screen>()
        .Fields<&ShopPanel::shopVariant, &ShopPanel::levelOfferShown, &ShopPanel::chests, &ShopPanel::tenChests>()
        .Fields<&ShopPanel::packs, &ShopPanel::gear, &ShopPanel::secrets>()
        .Fields<&ShopPanel::gems, &ShopPanel::coins, &ShopPanel::dice, &ShopPanel::hasDouble>()
        .Methods<&ShopPanel::Open, &ShopPanel::OnTenChestClick, &ShopPanel::ShowInfo>();
}

void RegisterShopPanels(Types& types) {
    RegisterShelves(types);
    types.Add<ModeTabsView, BasePanel>().Fields<&ModeTabsView::page, &ModeTabsView::caption, &ModeTabsView::cards>();
    types.Add<ShopItemView, BasePanel>()
        .Fields<&ShopItemView::question, &ShopItemView::cell, &ShopItemView::price>()
        .Methods<&ShopItemView::Swap>();
    types.Add<CounterOptionView>()
        .Fields<&CounterOptionView::energy, &CounterOptionView::pay, &CounterOptionView::left,
                &CounterOptionView::price>();
    types.Add<CounterBadge, BasePanel>()
        .Fields<&CounterBadge::options, &CounterBadge::isOffline>()
        .Fields<&CounterBadge::energy, &CounterBadge::mostEnergy>()
        .Methods<&CounterBadge::Take>();
    types.Add<ProductOfferPanel, BasePanel>()
        .Fields<&ProductOfferPanel::name, &ProductOfferPanel::text, &ProductOfferPanel::hero>()
        .Fields<&ProductOfferPanel::cells, &ProductOfferPanel::price, &ProductOfferPanel::formerPrice>()
        .Fields<&ProductOfferPanel::discount, &ProductOfferPanel::seconds>()
        .Methods<&ProductOfferPanel::Buy>();
    types.Add<HomeActivityBanner, BasePanel>()
        .Fields<&HomeActivityBanner::mode, &HomeActivityBanner::claimedToday, &HomeActivityBanner::remainingDays>()
        .Fields<&HomeActivityBanner::energy, &HomeActivityBanner::atOnce, &HomeActivityBanner::gifts>()
        .Fields<&HomeActivityBanner::price, &HomeActivityBanner::formerPrice>()
        .Methods<&HomeActivityBanner::Claim, &HomeActivityBanner::Activate>();
    types.Add<AgreementPanel, BasePanel>()
        .Fields<&AgreementPanel::hasPolicy>()
        .Methods<&AgreementPanel::Agree, &AgreementPanel::Decline, &AgreementPanel::OpenPolicy>();
}
