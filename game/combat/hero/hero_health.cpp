#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/names.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/shots/damage_zone.h"
#include "game/core/object_pool.h"

void PlayerController::OnDodge() {
    if (ItemEffects::HasItem(19)) {
        const auto blast = ObjectPool::Spawn(Prefabs::dodgeBlast, {}, transform.Position(), transform.Rotation());
        if (blast) blast->Get<DamageZone>()->SetDamageInfo(CreateDamage());
    }
    if (stats.healOnDodge > 0) Heal(RoundToInt(stats.healOnDodge * maxHp));
}

int PlayerController::SurviveLethal(int& applied) {
    if (canSurviveLethal && hp > 1) {
        const int left = Service<Random>().Range(1, hp + 1);
        applied -= left;
        canSurviveLethal = false;
        return left;
    }
    if (!PlayerSkillSet::HasPositive(103)) return 0;
    PlayerSkillSet::Consume(103);
    ApplyEffect({.kind = EffectKind::Invulnerable, .duration = 2});
    return maxHp;
}
