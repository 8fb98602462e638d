#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/motion/tweens.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/shots/explosive.h"
#include "game/combat/shots/projectile_base.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/object_pool.h"
#include "game/framework/event_bus.h"
#include "game/level/level_drop_table.h"
#include "game/level/names.h"
#include "game/level/trap_hazard.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/run/board_builder.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"
#include "game/save/save_store.h"
#include "game/services/analytics.h"

// What happens when the last monster is gone.

void LevelController::OnRoomCleared() {
    if (roomFinished || EntityList::get_Instance().Find() > 0) return;
    roomFinished = true;
    lastFinishedLevel = level;
    if (mode != GameMode::Endless) Analytics::LevelFinish(NameOfRoom());
    FinishRoom();
    BringRewards();
    BoardBuilder& board = BoardBuilder::get_Instance();
    const float pause = waiting.empty() ? 0.2f : 2;  // so that the hero sees who comes
    if (!IsGateHeld()) Tweens::Start(board).Unscaled().Interval(pause).Callback([&board] { board.OpenExit(); });
}

// Nothing hurts the hero any more, and nothing looks as if it did: what burns within him, flies, lies about, or pricks.
static void EndAllHarm() {
    for (const EffectKind each : {EffectKind::Burn, EffectKind::Poison}) Hero().RemoveStatus(each);
    const GameObject& effects = *PooledEffectGroup::get_Instance().effectHolder;
    for (const auto& each : effects.GetAllInChildren<DamageZone>(false))
        if (each->targetTag == Tags::hero) ObjectPool::Recycle(each->gameObject);
    for (const auto& each : effects.GetAllInChildren<Explosive>(false)) ObjectPool::Recycle(each->gameObject);
    for (const auto& each : effects.GetAllInChildren<ProjectileBase>(false))
        if (each->damage.source.isMonster) ObjectPool::Recycle(each->gameObject);
    TrapHazard::RestAll(BoardBuilder::get_Instance().gameObject);
}

void LevelController::FinishRoom() {
    EndAllHarm();
    EventBus::Send(Events::bossHealth);  // none, however the last one went
    Hero().pickupMagnet = true;
    DayCounterKeys::Add(Counter::LevelsCleared);
    GrantRoomReward();
    if (mode == GameMode::Endless) Hero().ApplyEffect({.kind = EffectKind::Haste, .value = 1.5f, .duration = 10});
    if (currentRoom && currentRoom->kind == RoomKind::Reward) OfferSkill();
    if (IsBossRoom() && mode == GameMode::Endless && level % roomsPerChapter == 0) {
        ++skillChoices;
        EventBus::Send(Events::choiceDue);
    }
}

// The later the room, the fewer coins. A boss brings twice as many.
static int DrawCoins(const LevelController& run) {
    if (GameDataManager::get_Instance().levelRewardsOff) return 0;
    const int coins = (7 - std::min(6, run.level / 10)) * 5 + Service<Random>().Range(0, 11);
    const float factor = Hero().stats.coinFactor * ItemEffects::get_Instance().roomFactor;
    return RoundToInt(factor * (run.IsBossRoom() ? 2 : 1) * coins);
}

void LevelController::GrantRoomReward() {
    const LevelRow* chapter = DataTable<LevelRow>::Get(chapterId);
    int experience = chapter && !isIntroduction ? chapter->roomExperience : 0;
    if (IsBossRoom() && mode != GameMode::Endless) experience *= 2;
    Hero().experience.AddExperience(DrawCoins(*this), static_cast<float>(experience));
}

// Behind the side door; the first one always keeps survival for the hero.
void LevelController::OfferSkill() {
    const bool isFirst = !SaveStore::Load<bool>(SaveKeys::sideDoorKnown);
    SaveStore::Save(SaveKeys::sideDoorKnown, true);
    std::vector<int> skills = LevelDropTable::GetLevelRow().DrawSkills(Hero().heroKind, SkillRow::Boon, 1);
    if (isFirst && !PlayerSkillSet::Has(Skills::survival)) skills = {Skills::survival};
    for (const int id : skills) EventBus::Send(Events::skillFound, id);
}

// After a boss somebody comes, above all if the hero is well; one who is nearly beaten finds a teapot.
void LevelController::BringRewards() {
    if (!currentRoom || isIntroduction) return;
    Random& random = Service<Random>();
    const float health = Hero().HealthShare();
    if (IsBossRoom() && mode == GameMode::Endless) {
        if ((level - 30) % 40 == 0) SpawnRoomReward(RoomReward::Charms);
    } else if (IsBossRoom()) {
        if (IsLastRoom() && GameDataManager::get_Instance().levelRewardsOff) return;
        if (IsLastRoom()) SpawnRoomReward(RoomReward::TreasureChest);
        else if (health >= 0.8f || random.Chance(0.2f)) SpawnRoomReward(RoomReward::Stranger);
        else SpawnRoomReward(RoomReward::Charms);
    } else if (currentRoom->kind == RoomKind::Fight && mode != GameMode::Endless) {
        const int room = level % bossInterval;
        const bool isWeak = health <= 0.3f && !Hero().dead;  // whoever gets up has full health
        if (isWeak && room != 0 && room != 4 && room != 9) SpawnRoomReward(RoomReward::Teapot);
        if (random.Chance(0.02f)) SpawnRoomReward(RoomReward::Charms);
    }
}
