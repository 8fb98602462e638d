#include "game/combat/hero/player_controller.h"

void RegisterHero(Types& types) {
    types.Add<PlayerController, Unit>().Fields<&PlayerController::heroKind>();
    types.Add<HeroRow>()
        .Fields<&HeroRow::hp, &HeroRow::attack, &HeroRow::attackInterval, &HeroRow::minAttackInterval>()
        .Fields<&HeroRow::critChance, &HeroRow::moveSpeed, &HeroRow::damageReduction, &HeroRow::hitCooldown>()
        .Fields<&HeroRow::pushForce, &HeroRow::growth, &HeroRow::growthB>();
    types.Add<LevelUpRow>().Fields<&LevelUpRow::expNeeded>();
}
