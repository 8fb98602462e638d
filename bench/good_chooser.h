#pragma once

#include "app/simple_player.h"
#include "game/combat/hero/player_controller.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/abilities.h"
#include "game/run/level_controller.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"
#include "game/ui/popups/run/chest_event_panel.h"
#include "game/ui/popups/run/health_altar_panel.h"
#include "game/ui/popups/run/revive_panel.h"
#include "game/ui/popups/run/reward_double_panel.h"
#include "game/ui/popups/run/room_choice_panel.h"
#include "game/ui/popups/run/room_reward_panel.h"
#include "game/ui/popups/run/skill_card_panel.h"
#include "game/ui/popups/run/wheel_panels.h"

#include <algorithm>

// Moves as the simple player does, but knows the cards, takes what strangers offer, and gets up again when it is worth it.
class GoodChooser : public SimplePlayer {
public:
    using SimplePlayer::SimplePlayer;

protected:
    void Answer(BasePanel& panel) override {
        if (const auto cards = PanelManager::Top<SkillChoicePanel>()) return Choose(*cards);
        if (const auto offer = PanelManager::Top<RevivePanel>()) return GetUp(*offer);
        if (!AnswerStranger()) SimplePlayer::Answer(panel);
    }

private:
    static void Choose(SkillChoicePanel& panel) {
        const std::vector<int>& ids = Hero().experience.cards;
        const bool areAbilities = panel.kind == SkillChoicePanel::Kind::Ability;
        if (panel.canChoose)
            panel.OnChoicePicked(areAbilities ? static_cast<int>(std::ranges::max_element(ids, {}, Worth) - ids.begin())
                                              : 0);
    }

    // What saves most of the time of a fight, by abilities.cpp and worth.cpp. Each further step of a sign saves a fifth.
    static int Worth(int ability) { return DataTable<AbilityRow>::Need(ability).worth; }

    static void GetUp(RevivePanel& panel) {
        const int room = LevelController::get_Instance().level;
        const bool isWorthIt = panel.wicks > 0 ? room >= 15 : room >= 40 && GameDataManager::GetGems() >= 150;
        if (panel.isFree || isWorthIt) panel.OnReviveClicked();
        else if (panel.hasVideo) panel.OnVideoClicked();
        else BasePanel::CloseTop();
    }

    // False: he takes nothing. Panels that move on by themselves are waited for.
    static bool AnswerStranger() {
        if (const auto wheel = PanelManager::Top<TreasureWheelPanel>()) wheel->Spin();
        else if (const auto chest = PanelManager::Top<ChestEventPanel>(); chest && chest->free != FreeWay::WithCard)
            chest->Pick();
        else if (const auto altar = PanelManager::Top<HealthAltarPanel>(); altar && IsWell()) altar->OnAcceptClick();
        else if (const auto card = PanelManager::Top<SkillCardPanel>()) TurnCard(*card);
        else if (const auto door = PanelManager::Top<RoomChoicePanel>()) door->Choose(IsWell());
        else if (const auto charms = PanelManager::Top<RoomRewardPanel>()) charms->Buy();
        else if (const auto twice = PanelManager::Top<RewardDoublePanel>(); twice && twice->free != FreeWay::WithCard)
            twice->DoubleFree();
        else return false;
        return true;
    }

    static bool IsWell() { return Hero().HealthShare() > 0.65f; }

    static void TurnCard(SkillCardPanel& panel) {
        if (panel.stage == SkillCardPanel::Stage::Choosing) panel.Pick(0);
        else if (panel.stage != SkillCardPanel::Stage::Turning) panel.Confirm();
    }
};
