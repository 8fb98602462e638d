#include "game/level/run_record.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/level/names.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"

static RunRecord Gather() {
    const LevelController& run = LevelController::get_Instance();
    const PlayerController& hero = Hero();
    const GameRoot& root = GameRoot::get_Instance();
    const ItemEffects& effects = ItemEffects::get_Instance();
    return {.heroKind = hero.heroKind,
            .challengeId = root.challengeId,
            .challengeStep = root.challengeStep,
            .state = run.roomFinished ? run : run.lastRoom,
            .gains = hero.experience,
            .hp = hero.hp,
            .isDead = hero.dead,
            .canSurviveLethal = hero.canSurviveLethal,
            .revivesLeft = root.revivesLeft,
            .gems = hero.gemsGained,
            .items = hero.itemPickups,
            .equipment = hero.equipmentPickups,
            .abilities = effects.ownedIds,
            .abilityCounts = {effects.counts},
            .skills = {PlayerSkillSet::get_Instance().skills},
            .skillLevels = {PlayerSkillSet::get_Instance().gainLevels}};
}

void GameProgress::SaveLevelState() {
    if (LevelController::get_Instance().level < 0 || !GameRoot::get_Instance().hero) return;
    std::string& last = Service<GameProgress>().lastSave;
    std::string now = ToJson(Gather());
    if (now == last) return;
    SaveStore::WriteBytes(SaveKeys::run, now);
    last = std::move(now);
}

bool GameProgress::GetFlag() { return RunRecord::Saved().has_value(); }

std::optional<RunRecord> RunRecord::Saved() {
    auto saved = SaveStore::TryLoad<RunRecord>(SaveKeys::run);
    const bool canGoOn = saved && !saved->isDead && DataTable<HeroRow>::Get(saved->heroKind) &&
                         DataTable<LevelRow>::Get(saved->state.chapterId);
    return canGoOn ? saved : std::nullopt;
}

static void ForgetRun() {
    ItemEffects::get_Instance() = {};
    PlayerSkillSet::get_Instance() = {};
    static_cast<RunState&>(LevelController::get_Instance()) = {};
    GameRoot::get_Instance().revivesLeft = 1;
}

void GameProgress::NewGame() {
    ForgetRun();
    Service<GameProgress>().lastSave.clear();
    Service<GameProgress>().ClearCounter();
    SaveStore::Delete(SaveKeys::run);
    ItemEffects::Rebuild();
}

void GameProgress::Load() {
    const RunRecord saved = RunRecord::Saved().value();
    ForgetRun();
    static_cast<RunState&>(LevelController::get_Instance()) = saved.state;
    GameRoot::get_Instance().revivesLeft = saved.revivesLeft;

    ItemEffects& effects = ItemEffects::get_Instance();
    effects.ownedIds = saved.abilities;
    effects.counts = saved.abilityCounts.map;
    PlayerSkillSet::get_Instance().skills = saved.skills.map;
    PlayerSkillSet::get_Instance().gainLevels = saved.skillLevels.map;

    PlayerController& hero = Hero();
    hero.stats.ComputeBaseStats();
    static_cast<HeroGains&>(hero.experience) = saved.gains;
    hero.gemsGained = saved.gems;
    hero.itemPickups = saved.items;
    hero.equipmentPickups = saved.equipment;
    hero.SetHp(saved.hp);
    hero.SetLethalSave(saved.canSurviveLethal);
    hero.RecalcStats();
    EventBus::Send(Events::heroProgress);
}
