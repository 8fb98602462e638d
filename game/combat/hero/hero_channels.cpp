#include "game/combat/hero/hero_channels.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/core/effects/effects.h"
#include "game/core/geometry.h"
#include "game/run/names.h"

// Its clip, its effect and its timeline have the same name.
Timeline& HeroChannels::Begin(const std::string& name, float seconds) {
    hero.canAttack = false;
    hero.animator->Play(name);
    const Ref<GameObject> effect = EffectPlayer::PlayByName(name, hero.gameObject);
    Timeline& running = Tweens::Start(hero.gameObject).Interval(seconds);
    hero.tweens[name] = running;
    return running.OnComplete([this] { hero.EndAction(); }).OnKill([effect] { GameUtil::StopEffect(effect, 0.2f); });
}

void HeroChannels::EnterSkillPose() {
    hero.driver->Hold(HeroDriver::Holder::Action);
    ApplyEndlessStatus(EffectKind::StunProof);
}

void HeroChannels::ApplyEndlessStatus(EffectKind kind) {
    if (endlessStatus != EffectKind::None) hero.RemoveStatus(endlessStatus);
    endlessStatus = kind;
    hero.ApplyEffect({.kind = kind, .duration = forEver});
}

void HeroChannels::End() {
    const bool hasDashed = std::exchange(dashActive, false);
    if (std::exchange(spinActive, false) || hasDashed) {
        for (const char* each : {Channels::spin, Channels::dash}) hero.EndMovement(each);
        hero.animator->Play(States::idle);
    }
    if (hasDashed) hero.charge.AddCharge(hero.charge.gainFactor * 15);
    hero.RemoveStatus(std::exchange(endlessStatus, EffectKind::None));
}

constexpr float shieldTime = 2;  // seconds of a spin that earn a mirror shield

bool HeroChannels::EarnsShields() const { return hero.charge.SpinSeconds() > shieldTime; }

// The spin lasts as long as the gauge does.
void HeroChannels::StartSpinAttack() {
    spinActive = true;
    ApplyEndlessStatus(EffectKind::StunProof);
    hitTimer = abilityTimer = 0;
    Begin(Channels::spin, 10).OnUpdate([this] { TickSpin(); });
}

static bool TakeTurn(float& timer, float interval) {
    const bool isDue = timer >= interval;
    timer = isDue ? 0 : timer + DeltaTime();
    return isDue;
}

void HeroChannels::TickSpin() {
    if (!hero.charge.burstActive) return hero.EndAction();
    if (TakeTurn(hitTimer, spinHitInterval))
        hero.strikes.RaycastStrike({.scale = ItemEffects::ValueOf(Abilities::secondSpin), .halfAngle = 180});
    if (TakeTurn(abilityTimer, shieldTime)) hero.strikes.ApplyHitAbilityEffect();
}

void HeroChannels::StartDashAttack() {
    dashActive = true;
    EnterSkillPose();
    if (PlayerSkillSet::Has(Skills::encore)) hero.ApplyEffect({.kind = EffectKind::Guard, .duration = 1});
    Begin(Channels::dash, 0.8f).FixedStep().OnUpdate([this] { StepDash(); });
}

void HeroChannels::StepDash() {
    const Bounds bounds = hero.hitCollider->GetBounds();
    const Vec3 middle = GameUtil::WithY((bounds.min + bounds.max) / 2.0f, 1), half = (bounds.max - bounds.min) / 2.0f;
    const Vec3 ahead = GameUtil::Forward(hero.transform), side = GameUtil::Right(hero.transform) * half.x;
    for (const Vec3 offset : {side, -side, Vec3(0)}) {
        const auto hit = Physics::Raycast(middle + offset, ahead, half.z + 3, LayerMask(Layers::walker, Layers::flyer));
        if (!hit) continue;
        hero.strikes.Strike(*hit->collider->gameObject.Get<Unit>(),
                            hero.CreateDamage({.isShot = true, .displayMode = DisplayMode::Light}).Scale(1.5f));
        return hero.EndAction();
    }
    if (!hero.Slide(ahead * (dashSpeed * DeltaTime()))) hero.EndAction();
}
