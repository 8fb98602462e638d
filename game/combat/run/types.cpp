#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"

void RegisterRunItems(Types& types) {
    types.Add<SkillRow>()
        .Fields<&SkillRow::kind, &SkillRow::heroKind, &SkillRow::statusKind, &SkillRow::amount, &SkillRow::factor>()
        .Fields<&SkillRow::stackFactor, &SkillRow::hpFactor, &SkillRow::duration, &SkillRow::enabledByMode>()
        .Fields<&SkillRow::onlyListed, &SkillRow::excludes, &SkillRow::brings>();
    types.Add<ItemBonuses>()
        .Fields<&ItemBonuses::frontShots, &ItemBonuses::diagonalShots, &ItemBonuses::sideShots, &ItemBonuses::backShots,
                &ItemBonuses::count2004, &ItemBonuses::projectileBonusA, &ItemBonuses::projectileBonusB,
                &ItemBonuses::bonus3008, &ItemBonuses::count3007, &ItemBonuses::volleyBonus, &ItemBonuses::maxHpFactor,
                &ItemBonuses::maxHpFlat, &ItemBonuses::bonusDamageFlat, &ItemBonuses::attackFlat,
                &ItemBonuses::attackFactorBonus, &ItemBonuses::stackCount1013, &ItemBonuses::bonus1020,
                &ItemBonuses::bonus1021, &ItemBonuses::attackIntervalCut, &ItemBonuses::critChanceBonus,
                &ItemBonuses::critMultiplierBonus, &ItemBonuses::expFactorBonus, &ItemBonuses::healBonus,
                &ItemBonuses::stat24Bonus, &ItemBonuses::damageReductionBonus, &ItemBonuses::reflectBonus,
                &ItemBonuses::dodgeBonus, &ItemBonuses::attackRangeBonus, &ItemBonuses::bonus2018,
                &ItemBonuses::bonus12, &ItemBonuses::bonus1005, &ItemBonuses::bonus21, &ItemBonuses::bonus22,
                &ItemBonuses::roomFactor, &ItemBonuses::gemDropChance>();
}
