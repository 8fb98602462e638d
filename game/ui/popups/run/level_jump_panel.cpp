#include "game/ui/popups/run/level_jump_panel.h"
#include "game/combat/hero/player_controller.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/prices.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"
#include "game/ui/popups/shop/shortage.h"

void LevelJumpPanel::OnEnter() {
    BasePanel::OnEnter();
    if (!GameRoot::get_Instance().hero) return;
    const int best = GameDataManager::get_Instance().bestValues.Value()[Hero().heroKind];
    coinRoom = best >= 50 ? best / 2 : 0;
    gemRoom = best >= 100 ? best * 9 / 10 : 0;
    coins = GetPrice(Prices::jumpForCoins, 2 * coinRoom - coinRoom % 50);  // whole stretches count twice
    gems = GetPrice(Prices::jumpForGems, gemRoom);
}

void LevelJumpPanel::OnExit() {
    BasePanel::OnExit();
    if (const auto board = GameRoot::get_Instance().levelObject) board->OpenExit();
}

void LevelJumpPanel::Refresh() {
    coinPrice = Price::Of(ItemIds::Coins, coins);
    gemPrice = Price::Of(ItemIds::Gems, gems);
}

void LevelJumpPanel::Choose(int way) {
    if (way == OnFoot || !GameRoot::get_Instance().hero) return CloseTop();  // the gallery's leads nowhere
    const bool isForCoins = way == ForCoins;
    if (TakePayment(isForCoins ? ItemIds::Coins : ItemIds::Gems, isForCoins ? coins : gems))
        JumpToLevel(isForCoins ? coinRoom : gemRoom);
}

void LevelJumpPanel::JumpToLevel(int room) {
    LevelController& run = LevelController::get_Instance();
    run.pendingJumpLevel = room;
    run.SpawnRoomReward(RoomReward::Portal);
    if (room > 50) run.SpawnRoomReward(RoomReward::Charms);
    const int experience = room * DataTable<LevelRow>::Need(run.chapterId).roomExperience;
    Hero().experience.AddExperience(0, static_cast<float>(experience));  // as if he had cleared them
    constexpr int monstersInRoom = 6;                                    // there are charms that grow with each
    Hero().experience.killCount += monstersInRoom * room;
    run.skillChoices = room / 20;
    CloseTop();
    SkillChoicePanel::OpenIfDue();
}
