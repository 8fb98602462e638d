#include "game/combat/hero/hero_strikes.h"
#include "engine/base/rounding.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/damage_zone.h"
#include "game/core/effects/blade_streak.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/rays.h"
#include "game/core/sound_manager.h"
#include "game/run/names.h"

#include <fmt/format.h>

std::vector<Ref<Unit>> HeroStrikes::FindInFan(float halfAngle, float reach) const {
    const Bounds bounds = hero.hitCollider->GetBounds();
    return Unit::FindOnRays({.origin = GameUtil::WithY((bounds.min + bounds.max) / 2.0f, 1),
                             .rotation = hero.transform.Rotation(),
                             .halfAngle = halfAngle,
                             .count = RoundToInt(halfAngle * 1.5f),  // nobody fits between two
                             .length = reach,
                             .mask = LayerMask(Layers::walker, Layers::flyer)});
}

void HeroStrikes::ShowStreak(const char* look, float halfAngle, float reach) const {
    const std::string name = fmt::format(Prefabs::streak, hero.heroKind, look);
    if (!ObjectPool::Has(name)) return;
    const auto effect = EffectPlayer::SpawnAndPlay(name, hero.transform.Position(), hero.transform.Rotation());
    BladeStreak& streak = *effect->Get<BladeStreak>();
    streak.owner = hero.gameObject;
    streak.halfAngle = halfAngle;
    streak.reach = reach;
    streak.startsLeft = ToEuler(hero.body->transform.localRotation).y < 0;  // where his clip has drawn back to
}

void HeroStrikes::Strike(Unit& unit, const DamageInfo& damage) {
    unit.TakeHit(damage);
    const Vec3 way = GameUtil::Direction(unit.transform.Position() - hero.transform.Position());
    unit.Knockback(way * static_cast<float>(hero.stats.pushForce));
}

void HeroStrikes::RaycastStrike(const Fan& fan, bool isHeavy, float chargePerHit) {
    const float reach = fan.rangeFactor * hero.attackRange.current;
    ShowStreak(isHeavy ? Streaks::heavy : Streaks::light, fan.halfAngle, reach);
    const DisplayMode mode = isHeavy ? DisplayMode::Heavy : DisplayMode::Light;
    DamageInfo damage = hero.CreateDamage({.isShot = true, .displayMode = mode}).Scale(fan.scale);
    if (chargePerHit > 0)
        damage.onHit.Add(
            [&hero = hero, chargePerHit] { hero.charge.AddCharge(chargePerHit * hero.charge.gainFactor); });
    for (const Ref<Unit>& each : FindInFan(fan.halfAngle, reach)) Strike(*each, damage);
}

void HeroStrikes::SwingStrike(const Fan& fan, bool isCritical, bool isShort) {
    if (hero.moving) return;
    const float reach = fan.rangeFactor * (isShort ? 7 : hero.attackRange.current) + 1;
    ShowStreak(isShort ? Streaks::shield : isCritical ? Streaks::heavy : Streaks::light, fan.halfAngle, reach);
    const auto units = FindInFan(fan.halfAngle, reach);
    if (!units.empty()) SoundManager::PlaySound(isCritical ? Sounds::heavyStrike : Sounds::lightStrike);

    const ItemEffects& items = ItemEffects::get_Instance();
    DamageInfo damage = hero.CreateDamage({.isShot = true});
    if (!isShort) damage.critMultiplier = isCritical ? hero.critDamage : 1;  // the attack was chosen by its chance
    damage.Scale(fan.scale);
    damage.amount += isShort ? items.bonus1020 : items.bonus1021;
    if (isShort && ItemEffects::HasItem(Abilities::shieldStun))
        damage.effect = {.kind = EffectKind::Stun, .duration = ItemEffects::ValueOf(Abilities::shieldStun)};
    if (isShort && damage.critMultiplier <= 1) damage.displayMode = DisplayMode::Heavy;
    for (const Ref<Unit>& each : units) {
        Strike(*each, damage);
        EffectPlayer::PlayWithBase(HitEffectKind::Blade, each->gameObject);
    }
}

// With two abilities it also heals, and is stronger while it is made.
void HeroStrikes::SpawnStrike(const std::string& zone, float forwardOffset) {
    const bool isEager = ItemEffects::HasItem(Abilities::strongGroundStrike);
    if (isEager) hero.modifiers.attackRate.push_back(ItemEffects::ValueOf(Abilities::strongGroundStrike));
    const DamageInfo damage = hero.CreateDamage({.isShot = true, .displayMode = DisplayMode::Heavy})
                                  .Scale(ItemEffects::ValueOf(Abilities::groundStrike));
    if (isEager) hero.modifiers.attackRate.pop_back();
    hero.RecalcStats();
    const Vec3 place = hero.firePoint->transform.Position() + GameUtil::Forward(hero.transform) * forwardOffset;
    DamageZone::Leave(zone, damage, place, hero.transform.Rotation());
    hero.Heal(RoundToInt(ItemEffects::OwnedValue(Abilities::healingGroundStrike) * hero.maxHp));
}

void HeroStrikes::ApplyHitAbilityEffect() {
    if (!ItemEffects::HasItem(Abilities::mirrorShield)) return;
    HitEffect shield{.kind = EffectKind::ReflectingShield, .value = ItemEffects::ValueOf(Abilities::mirrorShield)};
    if (ItemEffects::HasItem(Abilities::burstingShield))
        shield.onBroken = [this, factor = shield.value * ItemEffects::ValueOf(Abilities::burstingShield)] {
            BurstShield(factor);
        };
    hero.ApplyEffect(shield);
    hero.Heal(RoundToInt(ItemEffects::OwnedValue(Abilities::healingShield) * hero.maxHp));
    if (ItemEffects::HasItem(Abilities::shieldThorns))
        hero.ApplyEffect(
            {.kind = EffectKind::Reflect, .value = ItemEffects::ValueOf(Abilities::shieldThorns), .duration = 20});
}

// `share` is that of his full health.
void HeroStrikes::BurstShield(float share) const {
    EffectPlayer::SpawnAndPlay(Prefabs::shieldBurst, GameUtil::WithY(hero.transform.Position(), 1),
                               hero.transform.Rotation());
    const DamageInfo damage = hero.CreateDamage({.amount = RoundToInt(share * hero.maxHp)});
    for (const Ref<Unit>& each : FindInFan(180, 9)) each->TakeHit(damage);
}
