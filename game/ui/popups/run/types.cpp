#include "game/ui/popups/run/chest_event_panel.h"
#include "game/ui/popups/run/drop_choice_panel.h"
#include "game/ui/popups/run/health_altar_panel.h"
#include "game/ui/popups/run/level_jump_panel.h"
#include "game/ui/popups/run/pause_panel.h"
#include "game/ui/popups/run/revive_panel.h"
#include "game/ui/popups/run/reward_double_panel.h"
#include "game/ui/popups/run/room_choice_panel.h"
#include "game/ui/popups/run/room_reward_panel.h"
#include "game/ui/popups/run/run_result_panel.h"
#include "game/ui/popups/run/skill_card_panel.h"
#include "game/ui/popups/run/skill_offer_panel.h"
#include "game/ui/popups/run/wheel_panels.h"

static void RegisterEvents(Types& types) {
    types.Add<EventPanel, BasePanel>().Fields<&EventPanel::greeting>().Methods<&EventPanel::ShowMonthCard>();
    types.Add<RoomChoicePanel, EventPanel>().Methods<&RoomChoicePanel::Choose>();
    types.Add<HealthAltarPanel, EventPanel>()
        .Fields<&HealthAltarPanel::offer, &HealthAltarPanel::cost>()
        .Methods<&HealthAltarPanel::OnAcceptClick>();
    types.Add<ChestEventPanel, EventPanel>()
        .Fields<&ChestEventPanel::offer, &ChestEventPanel::isSkill, &ChestEventPanel::free, &ChestEventPanel::price>()
        .Methods<&ChestEventPanel::Pick>();
    types.Add<SkillCardPanel, EventPanel>()
        .Fields<&SkillCardPanel::stage, &SkillCardPanel::picked, &SkillCardPanel::isTurned, &SkillCardPanel::skill>()
        .Methods<&SkillCardPanel::Pick, &SkillCardPanel::Decline, &SkillCardPanel::Confirm>();
    types.Add<SkillOfferPanel, EventPanel>()
        .Fields<&SkillOfferPanel::health>()
        .Methods<&SkillOfferPanel::Claim, &SkillOfferPanel::Decline>();
    types.Add<DropChoicePanel::Slot>().Fields<&DropChoicePanel::Slot::cell, &DropChoicePanel::Slot::isChosen>();
    types.Add<DropChoicePanel, EventPanel>()
        .Fields<&DropChoicePanel::slots, &DropChoicePanel::isForGems, &DropChoicePanel::hasChosen>()
        .Fields<&DropChoicePanel::about, &DropChoicePanel::health, &DropChoicePanel::gems>()
        .Methods<&DropChoicePanel::ToggleSlot, &DropChoicePanel::Confirm>();
    types.Add<LevelWheelPanel, EventPanel>()
        .Fields<&LevelWheelPanel::sectors, &LevelWheelPanel::canSpin, &LevelWheelPanel::won>()
        .Methods<&LevelWheelPanel::Spin>();
    types.Add<TreasureWheelPanel, LevelWheelPanel>()
        .Fields<&TreasureWheelPanel::isExtra, &TreasureWheelPanel::extraLeft>();
    types.Add<RewardDoublePanel, EventPanel>()
        .Fields<&RewardDoublePanel::cells, &RewardDoublePanel::free, &RewardDoublePanel::price>()
        .Methods<&RewardDoublePanel::DoubleForGems, &RewardDoublePanel::DoubleFree>();
    types.Add<RoomRewardPanel, EventPanel>()
        .Fields<&RoomRewardPanel::what, &RoomRewardPanel::charms>()
        .Fields<&RoomRewardPanel::chosen, &RoomRewardPanel::health>()
        .Methods<&RoomRewardPanel::OnChoicePicked, &RoomRewardPanel::Buy>();
}

static void RegisterPauseAndEnd(Types& types) {
    types.Add<LevelJumpPanel, BasePanel>()
        .Fields<&LevelJumpPanel::coinRoom, &LevelJumpPanel::gemRoom, &LevelJumpPanel::coins, &LevelJumpPanel::gems>()
        .Fields<&LevelJumpPanel::coinPrice, &LevelJumpPanel::gemPrice>()
        .Methods<&LevelJumpPanel::Choose>();
    types.Add<PausePanel, BasePanel>()
        .Fields<&PausePanel::heroKind, &PausePanel::picture, &PausePanel::hp, &PausePanel::maxHp, &PausePanel::attack>()
        .Fields<&PausePanel::gained, &PausePanel::isLoud, &PausePanel::canShake, &PausePanel::shakes>()
        .Methods<&PausePanel::ToggleSound, &PausePanel::ToggleHaptics, &PausePanel::AskQuit>();
    types.Add<RevivePanel, BasePanel>()
        .Fields<&RevivePanel::picture, &RevivePanel::seconds, &RevivePanel::revivesLeft>()
        .Fields<&RevivePanel::isFree, &RevivePanel::price, &RevivePanel::wicks, &RevivePanel::hasVideo>()
        .Methods<&RevivePanel::OnReviveClicked, &RevivePanel::OnVideoClicked>();
    types.Add<GrowingLevel>()
        .Fields<&GrowingLevel::level, &GrowingLevel::experience, &GrowingLevel::whole, &GrowingLevel::share>();
    types.Add<RunResultPanel, BasePanel>()
        .Fields<&RunResultPanel::heroName, &RunResultPanel::picture, &RunResultPanel::place, &RunResultPanel::room>()
        .Fields<&RunResultPanel::isWon, &RunResultPanel::isRecord, &RunResultPanel::best>()
        .Fields<&RunResultPanel::seconds, &RunResultPanel::monsters, &RunResultPanel::bosses>()
        .Fields<&RunResultPanel::loot, &RunResultPanel::gained>()
        .Fields<&RunResultPanel::player, &RunResultPanel::hero, &RunResultPanel::hasHero>()
        .Methods<&RunResultPanel::Stamp, &RunResultPanel::GoHome>();
}

void RegisterRunPanels(Types& types) {
    RegisterEvents(types);
    RegisterPauseAndEnd(types);
}
