#include "game/combat/hero/area_damage.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/hero_shot.h"
#include "game/combat/hero/player_controller.h"

// Clips and attack events call these.
static void Shoot(PlayerController& hero) { hero.shooting.Shoot(); }
static void DrainCharge(PlayerController& hero, float seconds) { hero.charge.DrainCharge(seconds); }

void RegisterHero(Types& types) {
    types.Add<PlayerController, Unit>()
        .Fields<&PlayerController::heroKind, &PlayerController::attackEvents, &PlayerController::specialAttackEvent,
                &PlayerController::attacks>()
        .Methods<Shoot, DrainCharge, &PlayerController::OnAttackEvent, &PlayerController::InvokeAttackEvent,
                 &PlayerController::AfterDeath>();
    types.Add<HeroAttacks>().Fields<&HeroAttacks::attackIndexById>();
    types.Add<HeroDriver>();
    types.Add<HeroShot, ProjectileBase>();
    types.Add<AreaDamage>().Fields<&AreaDamage::lifetime, &AreaDamage::radius>();
    types.Add<HeroGains>()
        .Saved<&HeroGains::runLevel, &HeroGains::shownLevel, &HeroGains::levelCap, &HeroGains::exp>()
        .Saved<&HeroGains::expNeeded, &HeroGains::totalExp, &HeroGains::runCoins, &HeroGains::levelUpPending>()
        .Saved<&HeroGains::killCount, &HeroGains::monsterDeaths, &HeroGains::roomsCleared>()
        .Saved<&HeroGains::kind6Drops, &HeroGains::kind7Drops, &HeroGains::aliveSeconds>();
    types.Add<LevelUpRow>().Fields<&LevelUpRow::expNeeded>();
}
