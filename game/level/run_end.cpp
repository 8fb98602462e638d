#include "game/level/run_end.h"
#include "game/combat/hero/player_controller.h"
#include "game/data/tables/localization.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"
#include "game/level/names.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/gifts.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/reward_grant.h"
#include "game/progress/run_start.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/services/analytics.h"
#include "game/ui/panel_manager.h"

static Rewards GrantMoney(const RunRecord& run) {
    Rewards rewards;
    const auto add = [&](RewardEntry reward) {
        if (reward.count > 0) rewards.push_back(std::move(reward));
    };
    add(RewardEntry::Of(ItemIds::Coins, run.gains.runCoins));
    add(RewardEntry::Of(ItemIds::Gems, run.gems));
    add(RewardEntry::Of(ItemIds::Die, run.gains.kind6Drops));
    add(RewardEntry::Of(ItemIds::Meeple, run.gains.kind7Drops));
    return GrantRewards(rewards);
}

// All that is found in a run.
static Rewards (*const finds[])(const RunRecord& run) = {
    GrantMoney,
    [](const RunRecord& run) { return GrantGear(run.equipment); },
    [](const RunRecord& run) { return EquipData::GrantLevelRewards(run.items); },
};

static bool RecordProgress(const RunRecord& run) {
    const RunState& state = run.state;
    const int room = state.FarthestRoom();
    if (state.isIntroduction || !run.IsValid()) return false;
    const bool isEndless = state.mode == GameMode::Endless;
    // Whoever falls in his first fight, perhaps far behind a jump, has finished a run, too.
    if (isEndless && (room > 0 || run.ending != RunRecord::None)) HeroTrackManager::CountRun();
    if (room == 0) return false;
    if (isEndless) {
        GameRoot::CloudCall(room);
        return GameDataManager::RaiseRecord(run.heroKind, room);
    }
    return GameDataManager::RecordLevelProgress(state.chapterId, room, state.mode);
}

// The meeples that the hero brings home: for his first finish of this chapter in a free replay.
static int RecordFinish(const RunRecord& run) {
    const RunState& state = run.state;
    const bool isWon = state.roomFinished && state.IsAtEndOfChapter();  // whatever he has done after the last boss
    if (!GameDataManager::get_Instance().levelRewardsOff || !isWon || state.isIntroduction || !run.IsValid()) return 0;
    const int meeples = CountReplayMeeples(state.mode, state.chapterId, run.heroKind);
    ConfigTableLoader::AddEntry(state.mode, state.chapterId, run.heroKind, TrustedClock::NowUnixSeconds(),
                                run.gains.aliveSeconds);
    return meeples;
}

// If a step throws, the next start goes on with it, and pays none before it again. A killed game needs no such care: all
// that a frame does is saved as a whole.
static const RunResult& Pay(RunRecord run) {
    GameDataManager& player = GameDataManager::get_Instance();
    const RunState& state = run.state;
    RunResult result{.heroKind = run.heroKind,
                     .mode = state.mode,
                     .chapterId = state.chapterId,
                     .level = state.isIntroduction ? 0 : state.FarthestRoom(),  // he has seen none of the chapter
                     .isWon = run.ending == RunRecord::Won,
                     .isNew = true,
                     .playerBefore = player.playerLevel.Value(),
                     .heroBefore = player.idLevels.Value()[run.heroKind],
                     .gains = run.gains,
                     .abilities = run.abilities};
    for (const auto& [id, count] : run.skills.map) result.skills.push_back(id);

    int step = 0;
    const auto once = [&](auto pay) {
        if (step++ < run.paidSteps) return;
        pay();
        run.paidSteps = step;
        SaveStore::Save(SaveKeys::run, run);
    };
    once([&] {
        result.isRecord = RecordProgress(run);
        result.meeples = RecordFinish(run);
    });
    if (run.IsValid())
        result.experience = GameDataManager::LevelCoinReward(state.chapterId, state.FarthestRoom(), state.mode);
    once([&] { GameDataManager::AddExperience(result.experience); });
    once([&] {
        if (GameDataManager::HasIdInList(run.heroKind))
            GameDataManager::AddIdExperience(run.heroKind, result.experience);
    });
    const auto add = [&](const Rewards& given) { std::ranges::copy(given, std::back_inserter(result.rewards)); };
    for (const auto& grant : finds) once([&] { add(grant(run)); });
    once([&] { add(ReturnPrice(run.heroKind)); });
    Analytics::LogEvent(result.isWon ? "run_won" : "run_lost", static_cast<int>(state.mode), state.chapterId,
                        result.level, run.heroKind, GameDataManager::CountStarts());
    if (!result.isWon && state.mode != GameMode::Endless) Analytics::LevelFail(state.NameOfRoom(), "");
    if (state.mode == GameMode::Endless && result.level >= 600)
        Analytics::LogEvent("endless_gear", EquipData::DescribeEquipped());
    GameProgress::NewGame();
    GameDataManager::EnsureSelection();
    return OnDemand<RunEnd>().last = std::move(result);
}

const RunResult& RunEnd::FinishRun(bool isWon) {
    RunRecord run = RunRecord::Now();
    run.ending = isWon ? RunRecord::Won : RunRecord::Lost;
    run.revivesLeft = 0;
    SaveStore::Save(SaveKeys::run, run);
    return Pay(std::move(run));
}

// The chapter counts its own coins, so the player hears there that he keeps these.
static void TellOfCoins(int coins) {
    const std::string text = Localization::Fill(Texts::introductionCoins, coins);
    const auto tell = [text] { PanelManager::ShowToast(text); };
    if (coins > 0) PerFrameCallbacker::AddTimer({}, tell, false, 1.2f);
}

void RunEnd::FinishIntroduction() {
    HeroRecord& hero = *TableRegistry<HeroRecord>::Get(Hero().heroKind);
    hero.sequenceActive = false;
    hero.Save();
    Analytics::LogSceneEvent("introduction");
    const RunRecord found = RunRecord::Now();
    for (const auto& grant : finds) grant(found);
    TellOfCoins(Hero().experience.runCoins);
    const LevelController& run = LevelController::get_Instance();
    if (run.mode == GameMode::Endless) CountAfterIntroduction(Hero().heroKind);
    else ForgetPrice();  // he has seen rooms, if none of the chapter
    GameProgress::NewGame();
    GameRoot::get_Instance().SwitchStage(found.state.chapterId);  // that of the run is forgotten by now
}

void RunEnd::MarkRead() {
    auto& last = OnDemand<RunEnd>().last;
    last.Value().isNew = false;
    last.Save();
}

void RunEnd::GiveUp() {
    if (const auto run = SaveStore::TryLoad<RunRecord>(SaveKeys::run)) {
        RecordProgress(*run);
        RecordFinish(*run);
        ReturnPrice(run->heroKind, run->HasBegun() ? std::nullopt : std::optional(run->state.mode));
    }
    GameProgress::NewGame();
    GameDataManager::EnsureSelection();
}

void RunEnd::PayWhatIsDue() {
    auto run = SaveStore::TryLoad<RunRecord>(SaveKeys::run);
    const bool isOver = run && (run->IsOver() || (run->HasBegun() && !run->IsValid()));
    if (!isOver) return;
    if (!DataTable<HeroRow>::Get(run->heroKind)) run->heroKind = GameDataManager::get_Instance().selection;
    Pay(std::move(*run));
}
