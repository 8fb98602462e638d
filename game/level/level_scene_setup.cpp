#include "game/level/level_scene_setup.h"
#include "engine/scene/prefab.h"
#include "engine/system/input.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"
#include "game/level/names.h"
#include "game/level/run_record.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/progress/run_start.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"

#include <fmt/format.h>

// Before the hero wakes, since his numbers depend on the mode, and in a free replay on the chapter.
void LevelSceneSetup::Awake() {
    GameRoot& root = GameRoot::get_Instance();
    const auto saved = RunRecord::Saved();
    if (saved && saved->HasBegun()) {
        root.mode = saved->state.mode;
        root.challengeId = saved->challengeId;
        root.challengeStep = saved->challengeStep;
    } else {
        if (root.currentStage == 0) root.mode = mode;
        root.challengeId = root.currentStage > 0 ? root.currentStage : chapter;
        root.challengeStep = root.mode == GameMode::Hard ? 1 : root.mode == GameMode::Heroic ? 2 : 0;
    }
    LevelController::get_Instance().mode = root.mode;
    if (root.hero) return;
    const int selected = heroKind > 0 ? heroKind : GameDataManager::get_Instance().selection.Value();
    ApplyPrefab(*hero, fmt::format(Prefabs::hero, saved ? saved->heroKind : selected));
}

// What has been bought for good.
static void HandOut(int skill) {
    const SkillRow* row = DataTable<SkillRow>::Get(skill);
    if (row && (row->heroKind == 0 || row->heroKind == Hero().heroKind)) PlayerSkillSet::Add(skill);
}

void LevelSceneSetup::Start() {
    EventBus::Listen(this, Events::specialGained, HandOut);
    EventBus::Listen(this, Events::heroDied, [] {
        const LevelController& run = LevelController::get_Instance();
        int& revivesLeft = GameRoot::get_Instance().revivesLeft;
        if (run.IsRunWon() && run.IsGateHeld()) {  // the last chest waits for him
            ++revivesLeft;
            return Hero().Revive();
        }
        const auto endRun = [] {
            if (Hero().dead) GameRoot::get_Instance().OpenPanelDelayed();
        };
        if (revivesLeft > 0 && !run.IsRunWon()) PanelManager::PushPanel(PanelId::Revive).whenClosed = endRun;
        else endRun();
    });
    const auto saved = RunRecord::Saved();
    if (!saved || !saved->HasBegun()) return Begin();
    GameProgress::Load();
    LevelController::get_Instance().LoadProgress();
    Hero().experience.ResumeAbilityChoice();
}

void LevelSceneSetup::Begin() {
    SoundManager::PlaySound(Sounds::runStarts);
    GameProgress::NewGame();
    const int chosen = GameRoot::get_Instance().currentStage, played = Hero().heroKind;
    const HeroRecord* record = TableRegistry<HeroRecord>::Get(played);
    for (const int id : GameDataManager::get_Instance().claimedIds.Value()) HandOut(id);

    LevelController& run = LevelController::get_Instance();
    run.isIntroduction = chosen > 0 && record->IsTaughtFirst();
    if (chosen == 0) CountStart(played, GameRoot::get_Instance().mode);  // else it is counted already
    run.StartLevel(chosen > 0 ? chosen : chapter);
}

void LevelSceneSetup::Update() {
    if (!GameRoot::get_Instance().debugMode) return;
    LevelController& run = LevelController::get_Instance();
    if (Input::WentDown("K")) run.ResetRoomObjects();
    if (Input::WentDown("M")) run.SpawnRoomReward(RoomReward::Teapot);
    if (Input::WentDown("A") && run.met == RoomReward::None) run.Meet(RoomReward::Charms);
    if (!Input::WentDown("J")) return;
    run.SetLevelAndRoll(debugLevel);
    run.grantSkippedExperience = true;
    run.NextRoom();
}

void LevelSceneSetup::LateUpdate() { GameProgress::SaveLevelState(); }
