#include "game/combat/hero/area_damage.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/hero_shot.h"
#include "game/combat/hero/item_reel.h"
#include "game/combat/hero/knockback_projectile.h"
#include "game/combat/hero/motion_step.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/units/action_text.h"

// Clips and attack events call these.
static void Shoot(PlayerController& hero) { hero.shooting.Shoot(); }
static void SummonShadow(PlayerController& hero) { hero.shooting.SummonShadow(); }
static void UseElementSkill(PlayerController& hero) { hero.elements.UseElementSkill(hero.elements.Chosen()); }
static void SweepStrike(PlayerController& hero, float radius, float chance) {
    hero.retreat.SweepStrike(radius, chance);
}
static void Backstep(PlayerController& hero) { hero.retreat.Backstep(); }
static void DrainCharge(PlayerController& hero, float seconds) { hero.charge.DrainCharge(seconds); }

void RegisterHero(Types& types) {
    auto hero = types.Add<PlayerController, Unit>();
    hero.Fields<&PlayerController::heroKind, &PlayerController::attackEvents, &PlayerController::specialAttackEvent,
                &PlayerController::attacks>()
        .Methods<Shoot, DrainCharge, &PlayerController::OnAttackEvent, &PlayerController::InvokeAttackEvent,
                 &PlayerController::AfterDeath>()
        .Methods<SummonShadow, UseElementSkill, Backstep>();
    AddTextAction<SweepStrike>(hero.type);
    types.Add<HeroAttacks>().Fields<&HeroAttacks::attackIndexById>();
    types.Add<HeroDriver>();
    types.Add<HeroShot, ProjectileBase>();
    types.Add<KnockbackProjectile, HeroShot>().Fields<&KnockbackProjectile::mode>();
    types.Add<ItemReel>().Fields<&ItemReel::interval>();
    types.Add<MotionStep>()
        .Fields<&MotionStep::innerLimit, &MotionStep::outerLimit, &MotionStep::speed, &MotionStep::invert>()
        .Fields<&MotionStep::sweepLimit, &MotionStep::sweepDuration>()
        .Methods<&MotionStep::StartSweep>();
    types.Add<AreaDamage>().Fields<&AreaDamage::lifetime, &AreaDamage::radius>();
    types.Add<HeroGains>()
        .Saved<&HeroGains::runLevel, &HeroGains::shownLevel, &HeroGains::levelCap, &HeroGains::exp>()
        .Saved<&HeroGains::expNeeded, &HeroGains::totalExp, &HeroGains::runCoins, &HeroGains::levelUpPending>()
        .Saved<&HeroGains::killCount, &HeroGains::monsterDeaths, &HeroGains::roomsCleared>()
        .Saved<&HeroGains::kind6Drops, &HeroGains::kind7Drops, &HeroGains::aliveSeconds>();
    types.Add<LevelUpRow>().Fields<&LevelUpRow::expNeeded>();
}
