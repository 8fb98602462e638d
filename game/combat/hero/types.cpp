#include "game/combat/hero/area_damage.h"
#include "game/combat/hero/bouncing_shot.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/hero_shot.h"
#include "game/combat/hero/item_reel.h"
#include "game/combat/hero/knockback_projectile.h"
#include "game/combat/hero/motion_step.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/action_text.h"

// Clips and attack events call these.
static void Shoot(PlayerController& hero) { hero.shooting.Shoot(); }
static void UseElementSkill(PlayerController& hero) { hero.elements.UseElementSkill(hero.elements.Chosen()); }
static void SweepStrike(PlayerController& hero, float radius, float chance) {
    hero.retreat.SweepStrike(radius, chance);
}
static void Backstep(PlayerController& hero) { hero.retreat.Backstep(); }
static void DrainCharge(PlayerController& hero, float seconds) { hero.charge.DrainCharge(seconds); }

// The texts of attacks: "SwingStrike 1.5_60_1_1" says all that stands here, in this order.
static void RaycastStrike(PlayerController& hero, float scale, float halfAngle, float rangeFactor, bool isHeavy,
                          float chargePerHit) {
    hero.strikes.RaycastStrike({scale, halfAngle, rangeFactor}, isHeavy, chargePerHit);
}
static void SwingStrike(PlayerController& hero, float scale, float halfAngle, float rangeFactor, bool isCritical,
                        bool isShort) {
    hero.strikes.SwingStrike({scale, halfAngle, rangeFactor}, isCritical, isShort);
}
static void SpawnStrike(PlayerController& hero, const std::string& zone, float forwardOffset) {
    hero.strikes.SpawnStrike(zone, forwardOffset);
}
static void ApplyHitAbilityEffect(PlayerController& hero) { hero.strikes.ApplyHitAbilityEffect(); }
static void RefreshElementStrikes(PlayerController& hero) { hero.hexes.RefreshElementStrikes(); }

// Further strikes of a clip, for those who shoot that many ahead, or whose elements come twice.
static void HeroAttackFromText(PlayerController& hero, int attack, int frontShots) {
    if (ItemEffects::get_Instance().frontShots >= frontShots) hero.OnAttackEvent(attack);
}
static void HeroAttackWithItem(PlayerController& hero, int attack) {
    if (ItemEffects::HasItem(Abilities::twinElements)) hero.OnAttackEvent(attack);
}

static void EnterSkillPose(PlayerController& hero) { hero.channels.EnterSkillPose(); }
static void StartSpinAttack(PlayerController& hero) { hero.channels.StartSpinAttack(); }
static void StartDashAttack(PlayerController& hero) { hero.channels.StartDashAttack(); }
static void LeapToTarget(PlayerController& hero) { hero.leap.LeapToTarget(); }
static void LeapToPoint(PlayerController& hero) { hero.leap.LeapToPoint(); }

void RegisterHero(Types& types) {
    auto hero = types.Add<PlayerController, Unit>();
    hero.Fields<&PlayerController::heroKind, &PlayerController::attackEvents, &PlayerController::specialAttackEvent,
                &PlayerController::attacks>()
        .Methods<Shoot, DrainCharge, &PlayerController::OnAttackEvent, &PlayerController::InvokeAttackEvent,
                 &PlayerController::AfterDeath>()
        .Methods<UseElementSkill, Backstep>()
        .Methods<ApplyHitAbilityEffect, RefreshElementStrikes, EnterSkillPose, StartSpinAttack, StartDashAttack,
                 LeapToTarget, LeapToPoint>();
    AddTextAction<RaycastStrike>(hero.type, 1.0f, 30.0f, 1.0f, false, 0.0f);
    AddTextAction<SwingStrike>(hero.type, 1.0f, 30.0f, 1.0f, false, false);
    AddTextAction<SpawnStrike>(hero.type);
    AddTextAction<SweepStrike>(hero.type);
    hero.Methods<HeroAttackWithItem>();
    AddTextAction<HeroAttackFromText>(hero.type);
    types.Add<HeroAttacks>().Fields<&HeroAttacks::attackIndexById>();
    types.Add<HeroDriver>();
    types.Add<HeroShot, ProjectileBase>();
    types.Add<KnockbackProjectile, HeroShot>().Fields<&KnockbackProjectile::mode>();
    types.Add<ItemReel>().Fields<&ItemReel::interval>();
    types.Add<MotionStep>()
        .Fields<&MotionStep::innerLimit, &MotionStep::outerLimit, &MotionStep::speed, &MotionStep::invert>()
        .Fields<&MotionStep::sweepLimit, &MotionStep::sweepDuration>()
        .Methods<&MotionStep::StartSweep>();
    types.Add<BouncingShot, ProjectileBase>();
    types.Add<AreaDamage>().Fields<&AreaDamage::lifetime, &AreaDamage::radius>();
    types.Add<HeroGains>()
        .Saved<&HeroGains::runLevel, &HeroGains::shownLevel, &HeroGains::pickedLevel, &HeroGains::levelCap,
               &HeroGains::exp>()
        .Saved<&HeroGains::cards>()
        .Saved<&HeroGains::expNeeded, &HeroGains::totalExp, &HeroGains::runCoins, &HeroGains::levelUpPending>()
        .Saved<&HeroGains::killCount, &HeroGains::monsterDeaths, &HeroGains::roomsCleared>()
        .Saved<&HeroGains::kind6Drops, &HeroGains::kind7Drops, &HeroGains::aliveSeconds>()
        .Saved<&HeroGains::reviveVideo>();
    types.Add<LevelUpRow>().Fields<&LevelUpRow::expNeeded>();
}
