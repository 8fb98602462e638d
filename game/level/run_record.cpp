#include "game/level/run_record.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/framework/event_bus.h"
#include "game/level/drop_pickup.h"
#include "game/level/names.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"

// What lies about in a cleared room is the hero's already.
static void AddLoot(RunRecord& record) {
    for (const auto& each : PooledEffectGroup::get_Instance().effectHolder->GetAllInChildren<DropPickup>(false)) {
        if (each->kind == DropKind::Gem) ++record.gems;
        if (each->kind == DropKind::Item) record.items.push_back(each->itemId);
        if (each->kind == DropKind::Equipment && each->waitForMagnet) record.equipment.push_back(each->equipment);
        if (each->kind == DropKind::Health) record.hearts += each->value;
    }
}

RunRecord RunRecord::Now() {
    const LevelController& run = LevelController::get_Instance();
    const PlayerController& hero = Hero();
    const GameRoot& root = GameRoot::get_Instance();
    const ItemEffects& effects = ItemEffects::get_Instance();
    const PlayerSkillSet& skillSet = PlayerSkillSet::get_Instance();
    RunRecord record{.heroKind = hero.heroKind,
                     .challengeId = root.challengeId,
                     .challengeStep = root.challengeStep,
                     .state = run.roomFinished ? run : run.lastRoom,
                     .gains = hero.experience,
                     .hp = hero.hp,
                     .canSurviveLethal = hero.canSurviveLethal,
                     .revivesLeft = root.revivesLeft,
                     .abilities = effects.ownedIds,
                     .abilityCounts = {effects.counts},
                     .skills = {skillSet.skills},
                     .skillLevels = {skillSet.gainLevels},
                     .gems = hero.gemsGained,
                     .items = hero.itemPickups,
                     .equipment = hero.equipmentPickups,
                     .ending = !hero.dead       ? None
                               : run.IsRunWon() ? Won
                                                : Lost};
    if (run.roomFinished) AddLoot(record);
    else if (!hero.dead) {  // the fight begins again, with all that can be found in it
        static_cast<FightGains&>(record.gains) = hero.experience.beforeRoom;
        record.hp = std::min(record.hp, hero.experience.healthAtStart);
    }
    return record;
}

bool RunRecord::IsValid() const {
    return DataTable<HeroRow>::Get(heroKind) && DataTable<LevelRow>::Get(state.chapterId);
}

// Whoever has won needs no revival, and gets up only for the last chest.
bool RunRecord::IsOver() const {
    const bool getsUp =
        ending == Won ? std::ranges::count(state.waiting, RoomReward::TreasureChest) > 0 : revivesLeft > 0;
    return ending != None && !getsUp;
}

std::optional<RunRecord> RunRecord::Saved() {
    auto saved = SaveStore::TryLoad<RunRecord>(SaveKeys::run);
    return saved && !saved->IsOver() && saved->IsValid() ? saved : std::nullopt;
}

bool GameProgress::GetFlag() { return RunRecord::Saved().has_value(); }

void GameProgress::SaveLevelState() {
    const LevelController& run = LevelController::get_Instance();
    if (run.level < 0 || !GameRoot::get_Instance().hero) return;
    if (run.IsFight() && !run.roomFinished && EntityList::get_Instance().Find() == 0) return;  // won in the next frame
    std::string& last = Service<GameProgress>().lastSave;
    std::string now = ToJson(RunRecord::Now());
    if (now == last) return;
    SaveStore::WriteBytes(SaveKeys::run, now);
    last = std::move(now);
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
    SaveStore::Delete(SaveKeys::run);
    SaveStore::Delete("run_counter");  // of older saves
    ItemEffects::Rebuild();
}

void GameProgress::Load() {
    const RunRecord saved = RunRecord::Saved().value();
    ForgetRun();
    static_cast<RunState&>(LevelController::get_Instance()) = saved.state;
    GameRoot::get_Instance().revivesLeft = saved.revivesLeft;

    ItemEffects::get_Instance().ownedIds = saved.abilities;
    ItemEffects::get_Instance().counts = saved.abilityCounts.map;
    PlayerSkillSet::get_Instance().skills = saved.skills.map;
    PlayerSkillSet::get_Instance().gainLevels = saved.skillLevels.map;

    PlayerController& hero = Hero();
    hero.stats.ComputeBaseStats();
    static_cast<HeroGains&>(hero.experience) = saved.gains;
    hero.gemsGained = saved.gems;
    hero.itemPickups = saved.items;
    hero.equipmentPickups = saved.equipment;
    hero.SetHp(saved.hp);
    if (saved.ending != RunRecord::None) hero.Die();  // he is asked again whether he gets up
    else hero.SetHp(std::max(hero.hp, 1));            // older saves know heroes who live on with less
    hero.Heal(saved.hearts, Unit::Healing::Unseen);
    hero.canSurviveLethal = saved.canSurviveLethal;
    hero.RecalcStats();
    EventBus::Send(Events::heroProgress);
}
