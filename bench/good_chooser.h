#pragma once

#include "app/simple_player.h"
#include "game/combat/hero/player_controller.h"
#include "game/progress/game_data_manager.h"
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
            panel.OnChoicePicked(areAbilities ? static_cast<int>(std::ranges::min_element(ids, {}, Rank) - ids.begin())
                                              : 0);
    }

    // The best first. What saves most of the time of a fight is liked, and what saves none is not: see abilities.cpp and
    // worth.cpp. Each further step of a sign saves a fifth.
    static int Rank(int ability) {
        static constexpr int liked[] = {5012, 2012, 4004, 2013, 2005, 4031, 3031, 3005, 2004, 3007, 2002, 2017, 4007,
                                        2020, 1018, 2007, 5008, 2,    4034, 2015, 5013, 4012, 4013, 4014, 4017, 4018,
                                        4019, 4022, 4023, 4024, 4027, 4028, 4029, 4011, 4016, 4021, 4026, 5007, 3003,
                                        3004, 3006, 3017, 1004, 9,    3,    1021, 1,    5014, 1005, 2003, 3001, 2011,
                                        2014, 4001, 6,    4003, 5006, 3011, 2019, 4002, 4006, 4008, 2010, 11};
        static constexpr int disliked[] = {18, 20, 1001, 1012, 2006, 2008, 4005, 4035, 5016, 5021, 5022};
        if (std::ranges::count(disliked, ability) > 0) return static_cast<int>(std::size(liked)) + 1;
        return static_cast<int>(std::ranges::find(liked, ability) - std::begin(liked));
    }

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
