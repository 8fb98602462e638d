#include "game/ui/popups/run/run_result_panel.h"
#include "engine/base/clock.h"
#include "engine/sound/sound.h"
#include "game/core/sound_manager.h"
#include "game/data/program/app.h"
#include "game/data/tables/localization.h"
#include "game/level/run_end.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/ui/popups/rewards/reward_cell_view.h"
#include "game/ui/popups/run/names.h"

void GrowingLevel::Measure() {
    whole = level < highest ? DataTable<PlayerLevelRow>::Need(level).*needed : 0;
    share = whole > 0 ? static_cast<float>(experience) / static_cast<float>(whole) : 1;
}

// A third of a level each second.
bool GrowingLevel::Grow(float seconds) {
    if (left == 0 || whole == 0) return false;
    const int step = std::min(static_cast<int>(seconds * static_cast<float>(whole) / 3) + 1, left);
    left -= step;
    experience += step;
    if (experience >= whole) ++level, experience -= whole;
    Measure();
    return true;
}

static std::string PlaceOf(const RunResult& run) {
    const std::string series = Localization::Get(fmt::format(Texts::series, static_cast<int>(run.mode)));
    if (run.mode == GameMode::Endless) return series;
    const std::string chapter = Localization::Fill(Texts::chapter, run.chapterId) + " · " +
                                Localization::Get(fmt::format(Texts::chapterName, run.chapterId));
    return run.mode == GameMode::Adventure ? chapter : series + " · " + chapter;
}

static std::string BestBefore(const RunResult& run) {
    if (run.mode == GameMode::Endless)
        return Localization::Fill(Texts::bestEndless, GameDataManager::get_Instance().bestValues.Value()[run.heroKind]);
    const BestProgressRecord& best = ConfigTableLoader::GetBestProgress(run.mode);
    if (best.stage == 0) return "";
    return Localization::Fill(Texts::best, Localization::Fill(Texts::bestPlace, best.level, best.stage));
}

void RunResultPanel::Show(const RunResult& run) {
    heroName = HeroName(run.heroKind);
    picture = HeroPicture(run.heroKind);
    place = PlaceOf(run);
    room = run.level;
    isWon = run.isWon;
    isRecord = run.isRecord;
    best = isRecord ? "" : BestBefore(run);
    seconds = static_cast<int>(run.gains.aliveSeconds);
    monsters = run.gains.monsterDeaths;
    bosses = run.gains.roomsCleared;
    loot = CellsOf(run.rewards);
    if (run.meeples > 0) {
        loot.push_back(ItemCell(ItemIds::Meeple, run.meeples));
        loot.back().item = 0;  // their counter waits until then
    }
    gained = GainedCells(run.abilities, run.skills);

    const auto start = [&](const auto& before, int highest, int PlayerLevelRow::*needed) {
        GrowingLevel grows{.level = before.level,
                           .experience = before.experience,
                           .highest = highest,
                           .needed = needed,
                           .left = run.experience};
        grows.Measure();
        return grows;
    };
    player = start(run.playerBefore, GameDataManager::maxPlayerLevel, &PlayerLevelRow::playerExperience);
    hero = start(run.heroBefore, GameDataManager::maxIdLevel, &PlayerLevelRow::heroExperience);
    hasHero = GameDataManager::HasIdInList(run.heroKind);
    untilGrowth = 1;
}

void RunResultPanel::OnEnter() {
    BasePanel::OnEnter();
    const RunResult& last = OnDemand<RunEnd>().last;
    if (!last.isNew) return;
    Show(last);
    // After a restart, too, the hero's new level is still to be announced.
    IdLevelState* hero = GameDataManager::get_Instance().idLevels.Value().Find(last.heroKind);
    if (hero) hero->shownLevel = std::min(hero->level, last.heroBefore.shownLevel);
}

void RunResultPanel::Refresh() {
    const float passed = Service<Clock>().unscaledDelta;
    if ((untilGrowth -= passed) > 0) return;
    const bool playerGrows = player.Grow(passed), heroGrows = hasHero && hero.Grow(passed);
    if (playerGrows || heroGrows) {
        if (!growthSound) growthSound = SoundManager::PlayLoop(Sounds::growth);
    } else if (growthSound) {
        std::exchange(growthSound, nullptr)->Stop();
    }
}

void RunResultPanel::Stamp() {
    SoundManager::PlaySound(Sounds::record);
    App::Haptic(2);
}

// What was found flies home first.
void RunResultPanel::GoHome() {
    RunEnd::MarkRead();
    SetInteractable(false);
    FlyHome(*content->FindBelow(Parts::loot));
    Tweens::Start(gameObject).Unscaled().Interval(loot.empty() ? 0 : 1).Callback(CloseTop);
}

void RunResultPanel::OnExit() {
    if (growthSound) std::exchange(growthSound, nullptr)->Stop();
    BasePanel::OnExit();
}
