#include "game/combat/hero/hero_shooting.h"
#include "engine/base/random.h"
#include "engine/motion/tweens.h"
#include "game/combat/hero/knockback_projectile.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/shots/volley.h"
#include "game/combat/units/names.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/effects/timed_animation_effect.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"

#include <fmt/format.h>

void HeroShooting::Shoot() {
    if (hero.moving) return;
    const DamageInfo damage = hero.CreateDamage({.isShot = true});  // one for the whole volley
    if (hero.HasTarget()) GameUtil::LookAt(hero.transform, hero.currentTarget->transform.Position());
    for (const auto& each : volleyCallbacks) each();
    FireVolley(hero.gameObject, damage);
    for (int i = 1; i <= ItemEffects::get_Instance().count2004; ++i)
        Tweens::Start(hero.gameObject).Interval(0.12f * i).Callback([this, damage] {
            if (!hero.moving && !hero.dead) FireVolley(hero.gameObject, damage);
        });
    if (PlayerSkillSet::Has(Skills::shadow) || ItemEffects::HasItem(Abilities::shadow)) SummonShadow();
}

void HeroShooting::FireVolley(GameObject& shooter, const DamageInfo& damage) {
    const ItemEffects& items = ItemEffects::get_Instance();
    const Volley volley{.forwardShots = items.frontShots,
                        .forwardFanPairs = items.diagonalShots,
                        .sideShotPairs = items.sideShots,
                        .backShots = items.backShots};
    const Quat ahead = shooter.transform.Rotation();
    const Vec3 start = shooter.Find(Parts::firePoint)->transform.Position() + GameUtil::Forward(shooter.transform);
    for (const auto& [yaw, offset] : volley.Shots())
        FireProjectile(
            {.damage = damage, .position = start + ahead * offset, .rotation = ahead * FromEuler({0, yaw, 0})});

    static const std::map<int, const char*> sounds = {{HeroId::Lamplighter, Sounds::shoot},
                                                      {HeroId::Smith, Sounds::shootHeavy},
                                                      {HeroId::Stargazer, Sounds::shootMagic}};
    if (const auto sound = sounds.find(hero.heroKind); sound != sounds.end()) SoundManager::PlaySound(sound->second);
}

// The shadow stands beside him, towards the middle of the room, where no wall is in its way.
void HeroShooting::SummonShadow() {
    const Vec3 place = hero.transform.Position();
    const Vec3 side(place.x > 0 ? -1.4f : 1.4f, 0, 0);
    const auto shadow =
        PooledEffectGroup::Spawn(fmt::format(Prefabs::shadow, hero.heroKind), place + side, hero.transform.Rotation());
    if (!shadow) return;
    if (hero.HasTarget()) GameUtil::LookAt(shadow->transform, hero.currentTarget->transform.Position());
    const auto repeat = [this, shadow] {
        if (!hero.dead)
            FireVolley(*shadow, hero.CreateDamage().Scale(DataTable<SkillRow>::Need(Skills::shadow).factor));
    };
    shadow->Get<TimedAnimationEffect>()->Play(repeat, hero.actionInterval, 0.8f);
}

// Some abilities turn single shots into variants of their prefab, which have an effect and hit four times as hard.
std::string HeroShooting::ChoosePrefab(Shot& shot) {
    if (std::exchange(nextShotSpecial, false)) return Prefabs::specialShot;
    const auto& variants = ItemEffects::get_Instance().shotVariants;
    float left = 0;
    for (const auto& each : variants) left += each.chance;
    Random& random = Service<Random>();
    if (!shot.forceVariant) {
        if (random.Range(0.0f, 1.0f) >= left) return hero.bulletPrefab;
        shot.damage.Scale(4);
    }
    for (const auto& each : variants) {
        if (random.Range(0.0f, left) < each.chance) {
            shot.damage.effect = each.effect;
            return hero.bulletPrefab + " " + MemberName(each.effect.kind);
        }
        left -= each.chance;
    }
    return hero.bulletPrefab;
}

Ref<ProjectileBase> HeroShooting::FireProjectile(Shot shot) {
    const std::string prefab = ChoosePrefab(shot);
    const Vec3 target = hero.HasTarget() ? hero.currentTarget->transform.Position() : hero.targeting.lastTargetPosition;
    const auto made = Fire(prefab, {.place = shot.position,
                                    .rotation = shot.rotation,
                                    .damage = std::move(shot.damage),
                                    .speed = shot.speed.value_or(hero.bulletSpeed),
                                    .target = shot.aim.value_or(target),
                                    .statusIds = statusIds});
    if (!made) return nullptr;
    made->maxBounces = ItemEffects::get_Instance().projectileBonusA;
    made->penetration = std::max(made->penetration, penetration);
    if (ItemEffects::HasItem(Abilities::splittingShots))
        made->split = {.enabled = true,
                       .count = 2,
                       .damageFactor = ItemEffects::ValueOf(Abilities::splittingShots),
                       .childSpeed = 20};
    if (auto* bomb = dynamic_cast<LobbedBomb*>(made.Get())) ArmBomb(*bomb, shot.position);
    else made->gameObject.layer = layer;
    return made;
}

void HeroShooting::ArmBomb(LobbedBomb& bomb, Vec3 position) {
    const bool hasFollowUp = PlayerSkillSet::Has(Skills::followUp);
    if (const auto mark = bomb.gameObject.Find(Parts::followUp)) mark->SetActive(hasFollowUp);
    if (hasFollowUp) FireFollowUp(bomb, position);
    if (bomb.damage.effect.kind != EffectKind::None) return;
    if (const float factor = ItemEffects::get_Instance().bonus3008; factor > 0)
        bomb.onEnd.Add([&bomb, factor] { bomb.Split({.enabled = true, .count = 3, .damageFactor = factor}); });
    for (LobbedBomb::ExtraBlast each : extraBlasts) {
        each.damageFactor *= hero.stats.StatusFactor(each.status);
        bomb.AddExtraBlast(each);
    }
}

// The shot flies with the bomb, but stays at the height where it began.
void HeroShooting::FireFollowUp(LobbedBomb& bomb, Vec3 position) {
    const auto shot = Fire(Prefabs::followUpShot,
                           {.place = position,
                            .rotation = GameUtil::LookRotation(bomb.targetPoint - position),
                            .damage = hero.CreateDamage().Scale(DataTable<SkillRow>::Need(Skills::followUp).factor),
                            .speed = 0});
    if (!shot) return;
    dynamic_cast<KnockbackProjectile&>(*shot).LinkTo(bomb.gameObject);
    shot->onStep.Add([&shot = *shot, leader = Ref<LobbedBomb>(bomb), height = position.y] {
        if (!leader || !leader->IsActive()) return ObjectPool::Recycle(shot.gameObject);
        shot.transform.SetPosition(GameUtil::WithY(leader->transform.Position(), height));
    });
}
