#include "game/combat/run/player_skill_set.h"

void RegisterRunItems(Types& types) {
    types.Add<SkillRow>()
        .Fields<&SkillRow::kind, &SkillRow::heroKind, &SkillRow::statusKind, &SkillRow::amount, &SkillRow::factor>()
        .Fields<&SkillRow::stackFactor, &SkillRow::hpFactor, &SkillRow::duration, &SkillRow::enabledByMode>()
        .Fields<&SkillRow::onlyListed>();
}
