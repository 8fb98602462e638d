#include "game/ui/popups/shop/shortage.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/progress/run_start.h"
#include "game/progress/shop/price.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/shop/mode_tabs_view.h"
#include "game/ui/toast.h"

#include <fmt/format.h>

// On the panel that sells them; whoever looks at it already turns the page.
static void OfferResources(int page) {
    const auto open = PanelManager::Top<ModeTabsView>();
    (open ? *open : PanelManager::PushPanel<ModeTabsView>(PanelId::Resources)).page = page;
}

static std::string WhereMeeplesAre() {
    if (CanFreeReplay(GameMode::Adventure, opensReplays)) return Localization::Get("not_enough_meeples");
    const std::string chapter = Localization::Get(fmt::format(Texts::chapterName, opensReplays));
    return Localization::Fill("not_enough_meeples_yet", chapter);
}

void ShowShortage(int item) {
    const auto refuse = [](const char* text) { PanelManager::Refuse(Localization::Get(text), Toast::aboveCard); };
    switch (item) {
        case ItemIds::Gems: OfferResources(1); return refuse(Texts::notEnoughGems);
        case ItemIds::Coins: OfferResources(2); return refuse(Texts::notEnoughCoins);
        case ItemIds::Die: OfferResources(3); return refuse("not_enough_dice");
        case ItemIds::Energy: PanelManager::PushPanel(PanelId::Refill); return refuse("not_enough_energy");
        case ItemIds::Meeple: return PanelManager::Refuse(WhereMeeplesAre());
        default: break;  // a material
    }
    PanelManager::Refuse(Localization::Fill("not_enough_item", GameDataManager::GetRewardInfo(item).name),
                         Toast::aboveCard);
}

bool TakePayment(int item, std::int64_t count) {
    if (!Price::Of(item, count).isDear)
        return item == ItemIds::Coins ? GameDataManager::AddCoins(-count, true)
                                      : GameDataManager::AddGems(-count, true);
    ShowShortage(item);
    return false;
}
