#include "game/combat/hero/player_controller.h"
#include "engine/base/clock.h"
#include "engine/base/rounding.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "engine/sound/sound.h"
#include "engine/system/input.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/names.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"

#include <fmt/format.h>
#include <glm/geometric.hpp>

PlayerController& Hero() { return *GameRoot::get_Instance().hero; }

void PlayerController::Awake() {
    Unit::Awake();
    GameRoot::get_Instance().hero = this;
    driver = gameObject.Get<HeroDriver>();
}

void PlayerController::Start() {
    InitUnit(Prefabs::heroBar);
    stats.ComputeBaseStats();
    body->Get<Figure>()->recipe = stats.row->figure;
    SetHp(maxHp);
    if (heroKind == HeroId::Smith) shooting.volleyCallbacks.push_back([this] { attacks.OnVolleyFired(); });
    if (heroKind == HeroId::Stargazer) elements.SetUp();
    if (heroKind == HeroId::Jester) {
        hpBar->ShowChargeGauge();
        hpBar->SetChargeFill(0);
    }
    nextSecond = GameTime() + 1;
    EventBus::Send(Events::heroProgress);
}

// Walking.

void PlayerController::MoveStep(glm::vec2 direction) {
    if (dead) return;
    targeting.ChooseTarget();
    if (!channels.spinActive) EndAction();
    if (!moving) StartMoving();
    RecalcStats();
    if (glm::length(direction) <= 0.02f) return;

    const Vec3 way = GameUtil::Direction({direction.x, 0, direction.y});
    if (!channels.spinActive) {
        const float share = std::min(1.0f, DeltaTime() * turnSpeed);
        transform.SetRotation(glm::slerp(transform.Rotation(), GameUtil::LookRotation(way), share));
    }
    float speed = moveSpeed;
    if (attractor.object && attractor.object->IsActive()) speed -= attractor.Score(moveSpeed);
    transform.SetPosition(transform.Position() + way * (speed * DeltaTime()));
}

bool PlayerController::Slide(Vec3 way) { return footing.CanGo(way, LayerMask(Layers::wall)) && Unit::Slide(way); }

void PlayerController::StartMoving() {
    moving = true;
    if (!loopSound) loopSound = SoundManager::PlayLoop(Sounds::steps);
    if (PlayerSkillSet::HasPositive(Skills::stumbling))
        stumbling = Tweens::Start(gameObject).Interval(2).Callback([this] { StumbleCheck(); }).Loops(endless);
    if (channels.spinActive) return SetMoveIndicator(true);
    if (animator) animator->Play(States::idle);  // breaks off an attack
    SetMoving(true);
}

void PlayerController::StopMoving() {
    if (loopSound) loopSound->Stop();
    loopSound = nullptr;
    if (moving) {
        if (stumbling) stumbling->Kill();
        moving = false;
        SetMoving(false);
    }
    targeting.ChooseTarget();
}

void PlayerController::ApplySpeedFactors() {
    const ItemEffects& items = ItemEffects::get_Instance();
    const bool isCharging = ItemEffects::HasItem(Abilities::chargingSpeed) && charge.Share() < 1;
    const int bonus = isCharging ? DataTable<AbilityRow>::Need(Abilities::chargingSpeed).intValue : 0;
    const float own = stats.row->moveSpeed * (1 + stats.Bonus(AffixStat::MoveSpeed).ratio);
    moveSpeed = moveSpeedFactor * (own + bonus + items.bonus2018 + PlayerSkillSet::get_Instance().moveSpeedBonus);
}

// Attacking.

void PlayerController::TryAttack() {
    if (!canAttack || HasStatus(EffectKind::Disarm) || !HasTarget()) return;
    if (heroKind != HeroId::Jester) return AttackTarget();
    const int attack = ChooseSkill();
    if (attack <= 0) return;
    canAttack = false;
    StartAttack(attack);
    GameUtil::LookAt(transform, currentTarget->transform.Position());
}

void PlayerController::AttackTarget() {
    if (driver->HasJustMoved() && currentTarget->IsTargetMarkShown()) {
        canAttack = false;
        return specialAttackEvent.Send();
    }
    const Vec3 target = currentTarget->transform.Position();
    if (glm::distance(target, transform.Position()) > attackRange.current) return;
    canAttack = false;
    if (GameTime() - attacks.lastAttackTime > attacks.specialCooldownBase && ItemEffects::HasItem(Abilities::firstShot))
        shooting.nextShotSpecial = true;
    GameUtil::LookAt(transform, target);
    StartAttack(ChooseSkill());
}

// An attack always lasts `actionInterval`, and strikes late. Whoever has walked since the last one has already drawn back:
// his first shot comes soon, but never sooner than if he had stood still. Hero's attacks count from 0, the clips from 1.
void PlayerController::StartAttack(int index) {
    constexpr float shortest = 0.3f;  // share of an attack that comes before its strike in any case
    const std::string state = fmt::format(States::attack, index + 1);
    const Clip* clip = animator ? animator->FindClip(state) : nullptr;
    if (!clip || clip->length <= 0) {
        canAttack = true;
        return;
    }
    SetAttackSpeed(clip->length / actionInterval);
    const float strike = clip->TimeOf(strikeCall) / clip->length;
    const auto rest = static_cast<float>((GameTime() - lastStrikeTime) / actionInterval);
    animator->Play(state, std::max(0.0f, strike - std::max(shortest, 1 - rest)));
}

// A strike that follows another counts from when it was due, not from the frame that shows it: so the hero is as quick on
// any display.
void PlayerController::OnAttackEvent(int index) {
    constexpr double longestFrame = 0.05;
    if (index < 0) return;
    const double due = lastStrikeTime + actionInterval;
    lastStrikeTime = std::abs(GameTime() - due) < longestFrame ? due : GameTime();
    if (HasTarget()) GameUtil::LookAt(transform, currentTarget->transform.Position());
    if (const std::string swing = fmt::format(Prefabs::swing, heroKind, index); ObjectPool::Has(swing))
        EffectPlayer::SpawnAndPlay(swing, transform.Position(), transform.Rotation());
    if (PlayerSkillSet::HasPositive(Skills::painfulPower))
        TakeHit({.amount = RoundToInt(std::min(stats.maxHpBase, maxHp) *
                                      DataTable<SkillRow>::Need(Skills::painfulPower).stackFactor),
                 .kind = HitKind::Self,
                 .ignoreHitCooldown = true});
    InvokeAttackEvent(index);
    attacks.lastAttackTime = GameTime();
}

// Whatever he was at is over, and he is free again.
void PlayerController::EndAction() {
    if (usesTimelines) ActorBase::EndAction();
    leap.End();
    channels.End();
    retreat.End();
    driver->Release(HeroDriver::Holder::Action);
    canAttack = true;
}

void PlayerController::OnBodyCollision(const Collision& collision) {
    Unit::OnBodyCollision(collision);
    const int layer = collision.other.gameObject.layer;
    if (channels.dashActive && (layer == Layers::wall || layer == Layers::water || layer == Layers::obstacle))
        EndAction();
}

// Every frame.

void PlayerController::UpdateStatuses() {
    Unit::UpdateStatuses();
    if (!dead && GameTime() > nextSecond) {
        nextSecond = GameTime() + 1;
        ++experience.aliveSeconds;
    }
    attacks.UpdateSpecialReadiness();
    if (heroKind == HeroId::Jester) charge.Step();
    hexes.Step();
    targeting.UpdateMark();
    targeting.UpdateAimLine();
    if (GameRoot::get_Instance().debugMode && Input::WentDown("1"))
        ApplyEffect({.kind = EffectKind::Confuse, .duration = 2});
}
