#include "game/ui/popups/shop/product_offer_panel.h"
#include "game/data/tables/localization.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/reward_grant.h"
#include "game/progress/shop/shop_products.h"
#include "game/progress/shop/timed_offer.h"
#include "game/run/game_root.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/shop/names.h"
#include "game/ui/popups/shop/shortage.h"

void ProductOfferPanel::OnEnter() {
    BasePanel::OnEnter();
    product = TimedOffer::Current().value_or(ShopProductId::NoAdsOffer);  // only the gallery opens it without one
    TimedOffer::MarkSeen();
}

void ProductOfferPanel::Refresh() {
    const ShopCard card = ProductCard(product);
    cells = card.cells;
    price = card.price;
    formerPrice = card.formerPrice;
    discount = formerPrice > 0 ? static_cast<float>(100 * (formerPrice - price.count) / formerPrice) / 100 : 0;
    seconds = GameRoot::GetSwitch() ? 0 : TimedOffer::SecondsLeft(product);
    if (const int kind = TimedOffer::HeroIn(product)) {
        hero = HeroPicture(kind);
        cells.erase(cells.begin());  // the hero himself
        name = Localization::Fill(Texts::offerHero, HeroName(kind));
        text = Localization::Get(Texts::offerHeroText);
    } else {
        hero.clear();
        name = Localization::Get(fmt::format("offer_{}", product));
        text = Localization::Fill(fmt::format("offer_text_{}", product), EquipData::GetChapterTier());
    }
}

void ProductOfferPanel::Buy() {
    if (price.isDear) return ShowShortage(ItemIds::Gems);
    const auto given = TimedOffer::Buy(product);
    if (!given) return;
    PanelManager::PopTop();
    ShowBought(*given);
}
