#include "game/combat/hero/hero_leap.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/physics/navigation.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/area_damage.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/core/effects/camera_shake.h"
#include "game/core/geometry.h"
#include "game/core/sound_manager.h"
#include "game/run/game_root.h"

#include <glm/geometric.hpp>

constexpr float timeInAir = 0.525f;  // seconds: the first half of his clip

void HeroLeap::LeapToTarget() {
    if (hero.HasTarget() && hero.currentTarget->IsTargetMarkShown()) Start(&HeroLeap::LandWithAbilities);
    else hero.EndAction();
}

void HeroLeap::LeapToPoint() {
    if (hero.HasTarget()) Start(&HeroLeap::Land);
    else hero.EndAction();
}

void HeroLeap::Start(void (HeroLeap::*land)()) {
    const Vec3 aim = hero.targeting.aimPoint;
    const float seconds = std::clamp(glm::distance(hero.transform.Position(), aim) / 30, 0.2f, 0.5f);
    GameUtil::LookAt(hero.transform, hero.currentTarget->transform.Position());
    hero.channels.EnterSkillPose();
    hero.hitCollider->SetEnabled(false);
    hero.animator->Play(States::leap);
    hero.SetAnimSpeed(timeInAir / seconds);
    flight = Tweens::Start(hero.gameObject)
                 .FixedStep()
                 .Append(MoveTo(hero.gameObject, aim).In(seconds - DeltaTime()).With(Ease::Linear))
                 .OnComplete([this, land] { (this->*land)(); });
}

void HeroLeap::TouchDown() {
    flight = nullptr;
    hero.hitCollider->SetEnabled(true);
    hero.SetAnimSpeed(hero.animSpeedFactor);
}

void HeroLeap::End() {
    if (!flight) return;
    flight->Kill();
    if (!HeroFooting::CanStandAt(hero.transform.Position())) hero.transform.SetPosition(hero.targeting.aimPoint);
    TouchDown();
    hero.animator->Play(States::idle);
}

void HeroLeap::Land() {
    TouchDown();
    hero.animator->Play(States::leap, 0.5f);
    SoundManager::PlaySound(Sounds::land);
    GameRoot::get_Instance().camera->Shake(0.4f);
    EffectPlayer::SpawnAndPlay(Prefabs::landing, hero.transform.Position(), hero.transform.Rotation());
}

void HeroLeap::LandWithAbilities() {
    Land();
    if (hero.currentTarget) hero.currentTarget->ShowTargetMark(false);
    if (ItemEffects::HasItem(Abilities::guardedLanding)) hero.ApplyEffect({.kind = EffectKind::Guard, .duration = 1});
    if (PlayerSkillSet::Has(Skills::safeLanding))
        hero.ApplyEffect({.kind = EffectKind::Invulnerable, .duration = 0.5f});
    const Vec3 place = hero.transform.Position(), ahead = GameUtil::Forward(hero.transform);
    if (ItemEffects::HasItem(Abilities::pushingLanding)) {
        AreaDamage::Leave(AreaDamage::Mode::Push, place + ahead * 3.0f);
        EffectPlayer::SpawnAndPlay(Prefabs::landingWave, place, hero.transform.Rotation());
    }
    if (ItemEffects::HasItem(Abilities::pullingLanding)) PullMonsters();
    if (ItemEffects::HasItem(Abilities::landingBlast))
        AreaDamage::Leave(AreaDamage::Mode::Blast, place + ahead * (hero.attackRange.current - 2));
    if (hero.currentTarget && ItemEffects::HasItem(Abilities::landingOrbs))
        hero.orbs.LaunchElementOrbs(*hero.currentTarget, ItemEffects::ValueOf(Abilities::landingOrbs));
}

// Onto a ring around him, where his blade reaches them.
void HeroLeap::PullMonsters() {
    constexpr float ring = 5;
    const Vec3 middle = hero.transform.Position();
    EffectPlayer::SpawnAndPlay(Prefabs::pull, middle);
    for (const Ref<Unit>& each : hero.strikes.FindInFan(180, 10)) {
        const Vec3 place = each->transform.Position();
        const Vec3 end = middle + GameUtil::Direction(GameUtil::WithY(place - middle, 0)) * ring;
        if (each->pushImmune || !Service<NavBoard>().IsFree(end)) continue;
        Tweens::Start(each->gameObject)
            .FixedStep()
            .Append(MoveTo(each->gameObject, GameUtil::WithY(end, place.y)).In(0.3f));
    }
}
