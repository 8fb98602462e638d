#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"

void RegisterRunItems(Types& types) {
    types.Add<AbilityRow>()
        .Fields<&AbilityRow::kind, &AbilityRow::intValue, &AbilityRow::value, &AbilityRow::hpFactor,
                &AbilityRow::group>()
        .Fields<&AbilityRow::needs, &AbilityRow::excludes, &AbilityRow::maxCountByMode, &AbilityRow::enabledByMode>();
    types.Add<SkillRow>()
        .Fields<&SkillRow::kind, &SkillRow::heroKind, &SkillRow::statusKind, &SkillRow::amount, &SkillRow::factor>()
        .Fields<&SkillRow::stackFactor, &SkillRow::hpFactor, &SkillRow::duration, &SkillRow::enabledByMode>();
}
