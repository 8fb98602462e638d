#include "game/combat/monsters/monster.h"
#include "engine/base/clock.h"
#include "engine/base/rounding.h"
#include "engine/physics/physics.h"
#include "engine/ui/ui.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/mover.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/core/geometry.h"
#include "game/core/names.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"

// Start-up.

void Monster::InitFromRow(const MonsterRow& newRow) {
    row = &newRow;
    TakeStrength();
    TakeSize();
    InitUnit(Prefabs::monsterBar);
    hpBar->gameObject.Get<Canvas>()->unitsPerPixel *= std::max(row->size, 1.0f);  // that of a small one stays readable
    SetHp(maxHp);
    hpBar->SetRootActive(!IsBoss() || row->showBossBar == 1);
    hpBar->SetIcon(IsBoss() ? Pictures::boss : row->rank == Rank::Elite ? Pictures::elite : "");

    const float slow = IsBoss() ? 0.2f : 0.5f;
    frostSlow = {.move = slow, .animation = slow};
    actionInterval = row->actionIntervalMs / 1000;
    moveSpeed = holdFacing ? 0 : row->moveSpeed;
    if (holdFacing) turnSpeed = 0;
    lastUseTimes.assign(row->cooldowns.begin(), row->cooldowns.end());
    for (double& each : lastUseTimes) each = -each;  // all are ready

    aiState = gameObject.Get<MonsterStateTimer>();  // its prefab may have one of its own
    if (!aiState) aiState = gameObject.Add<MonsterStateTimer>();
    const auto& times = row->aiParameters;
    aiState->durations = {times.at(0), times.at(1), times.at(2)};
    aiState->attackAfterMoving = times.at(3);
    aiState->moveAfterIdling = times.at(4);

    auraEffect = EffectPlayer::PlayIfRegistered(UnitEffectKind::Aura, gameObject);
    if (auraEffect) auraEffect->SetActive(false);
    TakeMover();
    TakeCurses();
    RecalcStats();
    RecalcReflect();
    if (!hpTriggers.empty()) onHurt.Add(this, [this] { CheckHpTriggers(); });
}

// In endless play the room's number says how strong everybody is.
void Monster::TakeStrength() {
    const LevelController& level = LevelController::get_Instance();
    const bool isEasier = level.currentRoom && level.MonsterMode() == GameMode::Adventure;
    maxHp = isEasier ? RoundToInt(level.currentRoom->health * row->hp) : row->hp;
    attack.baseValue = row->attack;
    if (level.MonsterMode() != GameMode::Endless) return;
    const LevelStats scale = LevelStats::Get(level.level);
    maxHp = static_cast<int>(row->hpPerLevel * scale.health);
    attack.baseValue = static_cast<int>(row->attackPerLevel * scale.attack);
}

void Monster::TakeSize() {
    gameObject.Find(Parts::body)->transform.localScale *= row->size;
    gameObject.Find(Parts::firePoint)->transform.localPosition *= row->size;
    CapsuleCollider& capsule = *gameObject.Get<CapsuleCollider>();
    capsule.center *= row->size, capsule.height *= row->size, capsule.radius *= row->size;
}

void Monster::TakeMover() {
    if (Class() == MonsterClass::Walker) {
        gameObject.layer = Layers::walker;
        mover = gameObject.Add<NavAgentMover>();
    } else if (Class() == MonsterClass::Flyer) {
        gameObject.layer = Layers::flyer;
        mover = gameObject.Add<TargetMover>();
    } else {
        mover = gameObject.Get<Mover>();
    }
    if (mover) mover->SetSpeed(moveSpeed, turnSpeed);
}

// What the room's modifiers and the hero's skills do to it.
void Monster::TakeCurses() {
    for (const int id : LevelController::get_Instance().offers)
        if (DataTable<ModifierRow>::Need(id).kind == 1) ApplyEffect({.kind = EffectKind{id}, .duration = forEver});
    SetHp(RoundToInt((1 - PlayerSkillSet::OwnedFactor(Skills::weakMonsters)) * hp));
    attack.baseValue = RoundToInt((1 - PlayerSkillSet::OwnedFactor(Skills::tameMonsters)) * attack.baseValue);
}

void Monster::Start() { startTime = GameTime(); }

// The hero.

Ref<PlayerController> Monster::GetHero() const { return GameRoot::get_Instance().hero; }
bool Monster::HasLivingTarget() const { return GetHero() && !GetHero()->dead; }
void Monster::FaceHero() { GameUtil::LookAt(transform, GetHero()->transform.Position()); }
