#include "game/ui/popups/home/activity_panel.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/hero_joins.h"
#include "game/progress/names.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/reward_cells.h"

void ActivityPanel::OnEnter() {
    BasePanel::OnEnter();
    name = HeroName(rewardRecordId);
    SetTitle(HeroJoins::ComesToday());
}

void ActivityPanel::OnClaimClick() {
    if (HeroJoins::Answer(rewardRecordId)) PanelManager::ShowToast(Localization::Fill(Texts::heroJoined, name));
    CloseTop();
}
