#include "game/level/level_scene_setup.h"
#include "engine/scene/prefab.h"
#include "game/combat/hero/player_controller.h"
#include "game/level/names.h"
#include "game/level/run_record.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"

#include <fmt/format.h>

// Before the hero wakes, since his numbers depend on the mode.
void LevelSceneSetup::Awake() {
    GameRoot& root = GameRoot::get_Instance();
    const auto saved = RunRecord::Saved();
    if (saved) root.challengeId = saved->challengeId, root.challengeStep = saved->challengeStep;
    root.mode = LevelController::get_Instance().mode = saved ? saved->state.mode : mode;
    if (root.hero) return;
    const int selected = heroKind > 0 ? heroKind : GameDataManager::get_Instance().selection.Value();
    ApplyPrefab(*hero, fmt::format(Prefabs::hero, saved ? saved->heroKind : selected));
}

void LevelSceneSetup::Start() {
    if (RunRecord::Saved()) {
        GameProgress::Load();
        return LevelController::get_Instance().LoadProgress();
    }
    GameProgress::NewGame();
    LevelController::get_Instance().StartLevel(chapter);
}

void LevelSceneSetup::LateUpdate() { GameProgress::SaveLevelState(); }
