#include "engine/motion/tweens.h"
#include "engine/picture/pictures.h"
#include "engine/scene/scene.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/level/names.h"
#include "game/level/run_end.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"

// The ways into a run and out of it.

static void LoadBehindPanel(const char* scene) {
    PanelManager::PushPanel(PanelId::Loading);
    SoundManager::SetMusicClip("");
    PerFrameCallbacker::AddTimer(
        {}, [scene] { Service<Scene>().Load(scene); }, false, 0.55f);
}

// The run is paid, so nothing may get lost on the way.
static void SaveWhatBegins(GameMode mode, int chapter) {
    RunRecord run;
    run.heroKind = GameDataManager::get_Instance().selection;
    run.state.mode = mode;
    run.state.chapterId = chapter;
    SaveStore::Save(SaveKeys::run, run);
}

void GameRoot::SwitchStage(int chapter) {
    currentStage = chapter;
    if (!RunRecord::Saved()) SaveWhatBegins(mode, chapter);
    LoadBehindPanel(Scenes::run);
}

void GameRoot::GoHome() { LoadBehindPanel(Scenes::home); }

void GameRoot::SetQualityLevel(int level) {
    if (level >= 0 && level <= 2) lowQuality = level == 0;
    SetFineWorld(!lowQuality);
    Service<Scene>().Load(Scenes::launch);
}

void GameRoot::ShowResults() {
    SoundManager::SetMusicClip("");  // home has its own
    PanelManager::PushPanel(PanelId::RunResult).whenClosed = [this] { GoHome(); };
}

void GameRoot::OpenPanelDelayed() {
    const RunResult& result = RunEnd::FinishRun(!Hero().dead || LevelController::get_Instance().IsRunWon());
    const float fall = SoundManager::TimeLeft(Sounds::heroDeath);  // that is heard first
    Tweens::Start(Hero()).Unscaled().Interval(fall).Callback(
        [tune = result.isWon ? Sounds::victory : Sounds::defeat] { SoundManager::PlayOneShot(tune); });
    ShowResults();
}

std::string GameRoot::GetAchievementKey() {
    const int hero = GameDataManager::get_Instance().selection;
    if (hero < 1 || hero > heroCount) return "";
    return fmt::format(Leaderboards::endlessHero, hero);
}

void GameRoot::CloudCall(int rooms) {
    CloudSaveManager::SubmitScore(Leaderboards::endless, rooms, {});
    CloudSaveManager::SubmitScore(GetAchievementKey(), rooms, {});
}

static void ResumeRun() {
    const RunState run = RunRecord::Saved()->state;
    GameRoot::get_Instance().mode = run.mode;
    GameRoot::get_Instance().SwitchStage(run.chapterId);
}

void GameRoot::AskToResume() {
    const auto run = RunRecord::Saved();
    if (!run) return;
    if (run->ending != RunRecord::None) return ResumeRun();  // there he is asked whether he gets up
    const auto goOn = [] {
        PanelManager::PopPanel();
        ResumeRun();
    };
    const auto leave = [] {
        PanelManager::PopPanel();
        RunEnd::GiveUp();
    };
    PanelManager::PushPanel<MessagePopup>(PanelId::Message)
        .Show(Localization::Get(Texts::resumeBody), Texts::resumeTitle, {Texts::resumeGoOn, goOn},
              {Texts::resumeLeave, leave});
}
