#include "game/level/level_scene_setup.h"
#include "engine/scene/prefab.h"
#include "engine/system/input.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/level/names.h"
#include "game/level/run_end.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/ui/panel_manager.h"

#include <fmt/format.h>

// Before the hero wakes, since his numbers depend on the mode.
void LevelSceneSetup::Awake() {
    GameRoot& root = GameRoot::get_Instance();
    const auto saved = RunRecord::Saved();
    if (saved) root.challengeId = saved->challengeId, root.challengeStep = saved->challengeStep;
    if (saved) root.mode = saved->state.mode;
    else if (root.currentStage == 0) root.mode = mode;
    LevelController::get_Instance().mode = root.mode;
    if (!saved) {  // of a free replay
        root.challengeId = root.currentStage > 0 ? root.currentStage : chapter;
        root.challengeStep = root.mode == Mode::Hard ? 1 : root.mode == Mode::Heroic ? 2 : 0;
    }
    if (root.hero) return;
    const int selected = heroKind > 0 ? heroKind : GameDataManager::get_Instance().selection.Value();
    ApplyPrefab(*hero, fmt::format(Prefabs::hero, saved ? saved->heroKind : selected));
}

void LevelSceneSetup::Start() {
    EventBus::Listen(this, Events::heroDied, [] {
        const auto endRun = [] {
            if (Hero().dead) GameRoot::get_Instance().OpenPanelDelayed();
        };
        if (GameRoot::get_Instance().revivesLeft > 0) PanelManager::PushPanel(PanelId::Revive).whenClosed = endRun;
        else endRun();
    });
    if (OnDemand<RunEnd>().isNew) return GameRoot::get_Instance().ShowResults();  // the game was closed before
    if (!RunRecord::Saved()) return Begin();
    GameProgress::Load();
    LevelController::get_Instance().LoadProgress();
    Hero().experience.ResumeAbilityChoice();
}

void LevelSceneSetup::Begin() {
    GameProgress::NewGame();
    const int chosen = GameRoot::get_Instance().currentStage, heroKind = Hero().heroKind;
    const Mode mode = GameRoot::get_Instance().mode;
    GameDataManager& player = GameDataManager::get_Instance();
    player.savedIntA = chosen > 0 ? chosen : chapter;
    GameDataManager::Count(player.startsByHero, heroKind);
    if (GameDataManager::CountStarts() >= 3) GameDataManager::SetFlag(Opened::Stranger);
    DayCounterKeys::Add(Counter(static_cast<int>(Counter::LevelStartsMode0) + static_cast<int>(mode)));
    if (mode == Mode::Endless) DayCounterKeys::Add(Counter(static_cast<int>(Counter::Mode1StartsHero1) + heroKind - 1));

    LevelController& run = LevelController::get_Instance();
    const HeroRecord* record = TableRegistry<HeroRecord>::Get(heroKind);
    run.isIntroduction = chosen > 0 && record->sequenceActive && !record->data->introduction.empty();
    run.StartLevel(player.savedIntA);
}

void LevelSceneSetup::Update() {
    if (!GameRoot::get_Instance().debugMode) return;
    LevelController& run = LevelController::get_Instance();
    if (Input::WentDown("K")) run.ResetRoomObjects();
    if (Input::WentDown("M")) run.SpawnRoomReward(RoomReward::Teapot);
    if (!Input::WentDown("J")) return;
    run.SetLevelAndRoll(debugLevel);
    run.grantSkippedExperience = true;
    run.NextRoom();
}

void LevelSceneSetup::LateUpdate() { GameProgress::SaveLevelState(); }
