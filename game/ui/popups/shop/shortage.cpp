#include "game/ui/popups/shop/shortage.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/shop/mode_tabs_view.h"

#include <algorithm>
#include <optional>

namespace {
struct Shortage {
    int item;
    const char* text;                   // null: whoever refused the payment has said it
    std::optional<PanelId> panel = {};  // none: nobody sells it
    int page = 0;                       // of that panel; 0: it has none
};
}

static constexpr Shortage shortages[] = {
    {ItemIds::Gems, nullptr, PanelId::Resources, 1},
    {ItemIds::Coins, Texts::notEnoughCoins, PanelId::Resources, 2},
    {ItemIds::Die, "not_enough_dice", PanelId::Resources, 3},
    {ItemIds::Energy, "not_enough_energy", PanelId::Refill},
    {ItemIds::Meeple, "not_enough_meeples"},
};

static void Tell(const std::string& message) {
    SoundManager::PlaySound(Sounds::refused);
    PanelManager::ShowToast(message);
}

void ShowShortage(int item) {
    const auto found = std::ranges::find(shortages, item, &Shortage::item);
    if (found == std::end(shortages)) {  // a material: the shop has a box with all of them
        Tell(Localization::Fill("not_enough_item", GameDataManager::GetRewardInfo(item).name));
        PanelManager::PushPanel(PanelId::Shop);
        return;
    }
    if (found->text) Tell(Localization::Get(found->text));
    if (!found->panel) return;
    if (const auto open = PanelManager::Top<ModeTabsView>(); open && found->page > 0) {
        open->page = found->page;
        return;
    }
    const BasePanel& panel = PanelManager::PushPanel(*found->panel);
    if (found->page > 0) Fact(panel.gameObject, "page").Set(found->page);
}
