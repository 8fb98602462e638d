#include "game/ui/popups/shop/shortage.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/progress/shop/price.h"
#include "game/progress/shop/shop_products.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/shop/mode_tabs_view.h"
#include "game/ui/popups/shop/shop_panel.h"

#include <algorithm>
#include <optional>

namespace {
struct Shortage {
    int item;
    const char* text;
    std::optional<PanelId> panel = {};  // none: nobody sells it
    int page = 0;                       // of that panel; 0: it has none
};
}

static constexpr Shortage shortages[] = {
    {ItemIds::Gems, Texts::notEnoughGems, PanelId::Resources, 1},
    {ItemIds::Coins, Texts::notEnoughCoins, PanelId::Resources, 2},
    {ItemIds::Die, "not_enough_dice", PanelId::Resources, 3},
    {ItemIds::Energy, "not_enough_energy", PanelId::Refill},
    {ItemIds::Meeple, "not_enough_meeples"},
};

static void OfferMaterials() {
    if (!IsOffered(ShopProductId::WorkshopBox)) return;
    PanelManager::PushPanel(PanelId::Shop).gameObject.GetInChildren<ShopPanel>()->ShowShelf("Gear");
}

void ShowShortage(int item) {
    const auto found = std::ranges::find(shortages, item, &Shortage::item);
    if (found == std::end(shortages)) {  // a material: the shop has a box with all of them
        PanelManager::Refuse(Localization::Fill("not_enough_item", GameDataManager::GetRewardInfo(item).name));
        return OfferMaterials();
    }
    PanelManager::Refuse(Localization::Get(found->text));
    if (!found->panel) return;
    if (const auto open = PanelManager::Top<ModeTabsView>(); open && found->page > 0) {
        open->page = found->page;
        return;
    }
    const BasePanel& panel = PanelManager::PushPanel(*found->panel);
    if (found->page > 0) Fact(panel.gameObject, "page").Set(found->page);
}

bool TakePayment(int item, std::int64_t count) {
    if (!Price::Of(item, count).isDear)
        return item == ItemIds::Coins ? GameDataManager::AddCoins(-count, true)
                                      : GameDataManager::AddGems(-count, true);
    ShowShortage(item);
    return false;
}
