#include "engine/base/random.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/run/board_builder.h"
#include "game/run/level_controller.h"
#include "game/save/save_store.h"

#include <algorithm>

// A monster's end, and what it leaves behind.

void Monster::Die() {
    if (dead) return;
    DropSkill();
    if (!fuseBurns)
        EffectPlayer::PlayAtPosition(IsBoss() ? UnitEffectKind::BossDeath : UnitEffectKind::Death,
                                     transform.Position());
    const auto& offspring = row->deathSpawn;
    if (offspring.size() >= 3 && offspring[0] == 1) SpawnOffspring(offspring[1], offspring[2]);
    else RunKillItems();
    SetAnimSpeed(1);
    Unit::Die();
    ++Hero().experience.monsterDeaths;
    ++Hero().experience.killCount;
    DayCounterKeys::Add(Counter::MonstersKilled);
    DropLoot();
    Hero().Heal(Hero().stats.stat31Flat, Healing::Quiet);
    if (ItemEffects::HasItem(Abilities::healingKills)) {
        const float share = ItemEffects::ValueOf(Abilities::healingKills);
        Hero().Heal(std::clamp(static_cast<int>(share * maxHp), 10, 50), Healing::Quiet);
    }
}

// Offspring.

// Away from the board's edges, and never on the same spot.
static float Offset(int place, int last) {
    const float way = Service<Random>().Range(0.5f, 1.0f);
    if (place == 0) return way;
    if (place == last) return -way;
    return Service<Random>().Chance(0.5f) ? way : -way;
}

void Monster::SpawnOffspring(int id, int count) {
    const BoardBuilder& board = BoardBuilder::get_Instance();
    const Vec3 place = transform.Position();
    const Cell cell = BoardBuilder::WorldToCell(place);
    for (int i = 0; i < std::min(count, MonsterRow::mostCalled); ++i) {
        const Vec3 offset{Offset(cell.column, BoardBuilder::columns - 1), 0, Offset(cell.row, board.rows - 1)};
        EntityList::get_Instance().Spawn(id < 0 ? row->id : id, place + offset);
    }
    EventBus::Send(Events::bossHealth);
}

static void FireKillShots(Vec3 place) {
    DamageInfo hit = Hero().CreateDamage();
    hit.Scale(ItemEffects::ValueOf(Abilities::killShots)).SetKind(HitKind::Attack);
    ItemEffects::FirePattern({.prefab = Prefabs::killShot,
                              .directions = ItemEffects::get_Instance().bonus12,
                              .damage = hit,
                              .middle = place + Vec3(0, 1, 0),
                              .distance = 5});
}

// What the hero's items do when a monster dies.
void Monster::RunKillItems() {
    const auto leave = [this](int item, const char* prefab, bool hurts) {
        if (!ItemEffects::HasItem(item)) return;
        DamageInfo hit = Hero().CreateDamage();
        hit.Scale(hurts ? ItemEffects::ValueOf(item) : 0).SetKind(HitKind::Other);
        DamageZone::Leave(prefab, hit, transform.Position());
    };
    leave(Abilities::killBlast, Prefabs::killBlast, true);
    leave(Abilities::killCloud, Prefabs::killCloud, false);
    if (ItemEffects::HasItem(Abilities::killShots)) FireKillShots(transform.Position());
}

// Loot.

static bool IsCapped(DropKind kind) {
    const LevelController& level = LevelController::get_Instance();
    const LevelRow& chapter = DataTable<LevelRow>::Need(level.chapterId);
    const HeroExperience& counts = Hero().experience;
    const auto most = [&](const std::vector<int>& caps) {  // in endless play one for every ten rooms
        return level.mode == GameMode::Endless ? level.level / 10 + 1 : ForMode(caps, level.mode);
    };
    switch (kind) {
        case DropKind::Item: return level.itemDropCount >= most(chapter.capsKind4);
        case DropKind::Equipment: return level.equipDropCount >= most(chapter.capsKind5);
        case DropKind::Die: return counts.kind6Drops >= ForMode(chapter.capsKind6, level.mode);
        case DropKind::Meeple: return counts.kind7Drops >= ForMode(chapter.capsKind7, level.mode);
        default: return false;
    }
}

void Monster::RollDrop(DropKind kind, int count, float chance, int value) {
    if (kind >= DropKind::Item && LevelController::get_Instance().isIntroduction) return;
    if (kind != DropKind::Health && GameDataManager::get_Instance().levelRewardsOff) return;
    if (!Service<Random>().Chance(chance) || IsCapped(kind)) return;
    LevelController::get_Instance().SpawnDrops(gameObject, {.kind = kind, .count = count, .value = value});
}

// In a boss room only the last one leaves anything, but then a lot.
void Monster::DropLoot() {
    LevelController& level = LevelController::get_Instance();
    const int coins = Service<Random>().Range(2, 6);
    const bool isLast = EntityList::get_Instance().Find() == 0;
    if (level.IsBossRoom()) {
        if (isLast) DropBossLoot(2 * coins);
        return;
    }
    RollDrop(DropKind::Coin, coins);
    const float chance = DataTable<LevelRow>::Need(level.chapterId).itemDropChance;
    for (const DropKind kind : {DropKind::Item, DropKind::Equipment, DropKind::Die, DropKind::Meeple})
        RollDrop(kind, 1, chance);
    if (level.mode == GameMode::Endless) return;
    const int health = Hero().stats.maxHpBase;
    if (row->rank == Rank::Elite) RollDrop(DropKind::Health, 2, 1, static_cast<int>(0.35f * health));
    else RollDrop(DropKind::Health, 1, std::max(0.1f - level.level / 100.0f, 0.05f), static_cast<int>(0.2f * health));
}

void Monster::DropBossLoot(int coins) {
    const LevelController& level = LevelController::get_Instance();
    ++Hero().experience.roomsCleared;
    DayCounterKeys::Add(Counter::BossRoomsCleared);
    RollDrop(DropKind::Coin, coins);
    RollDrop(DropKind::Health, 2, 1, static_cast<int>(0.35f * Hero().stats.maxHpBase));
    RollDrop(DropKind::Gem, 2, ItemEffects::get_Instance().gemDropChance);
    const float chance = DataTable<LevelRow>::Need(level.chapterId).roomClearChance;
    for (const DropKind kind : {DropKind::Item, DropKind::Die, DropKind::Meeple}) RollDrop(kind, 1, chance);
    // The first boss of room 30 always leaves gear.
    const bool isSure = level.chapterId == 1 && level.level == 30 && !SaveStore::Load<bool>(SaveKeys::firstBossGear);
    if (isSure) SaveStore::Save(SaveKeys::firstBossGear, true);
    RollDrop(DropKind::Equipment, 1, isSure ? 1 : chance);
}
