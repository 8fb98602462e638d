#include "game/ui/popups/shop/shortage.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/progress/shop/price.h"
#include "game/progress/shop/shop_products.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/shop/mode_tabs_view.h"
#include "game/ui/popups/shop/shop_panel.h"

// On the panel that sells them; whoever looks at it already turns the page.
static void OfferResources(int page) {
    const auto open = PanelManager::Top<ModeTabsView>();
    (open ? *open : PanelManager::PushPanel<ModeTabsView>(PanelId::Resources)).page = page;
}

void ShowShortage(int item) {
    const auto refuse = [](const char* text) { PanelManager::Refuse(Localization::Get(text)); };
    switch (item) {
        case ItemIds::Gems: return refuse(Texts::notEnoughGems), OfferResources(1);
        case ItemIds::Coins: return refuse(Texts::notEnoughCoins), OfferResources(2);
        case ItemIds::Die: return refuse("not_enough_dice"), OfferResources(3);
        case ItemIds::Energy:
            refuse("not_enough_energy");
            PanelManager::PushPanel(PanelId::Refill);
            return;
        case ItemIds::Meeple: return refuse("not_enough_meeples");  // nobody sells them
        default: break;                                             // a material
    }
    PanelManager::Refuse(Localization::Fill("not_enough_item", GameDataManager::GetRewardInfo(item).name));
    if (IsOffered(ShopProductId::WorkshopBox)) ShopPanel::OpenAt("Gear");  // it holds all of them
}

bool TakePayment(int item, std::int64_t count) {
    if (!Price::Of(item, count).isDear)
        return item == ItemIds::Coins ? GameDataManager::AddCoins(-count, true)
                                      : GameDataManager::AddGems(-count, true);
    ShowShortage(item);
    return false;
}
