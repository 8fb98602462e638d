#include "game/combat/hero/knockback_projectile.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/names.h"
#include "game/combat/run/item_effects.h"
#include "game/core/effects/lightning_line.h"

#include <algorithm>

void KnockbackProjectile::LinkTo(GameObject& target) {
    for (const Ref<LightningLine>& each : gameObject.GetAllInChildren<LightningLine>()) {
        each->startObject = gameObject;
        each->endObject = target;
    }
}

void KnockbackProjectile::Launch() {
    HeroShot::Launch();
    struck.clear();
}

void KnockbackProjectile::OnCollisionEnter(const Collision& collision) {
    constexpr float push = 25;
    const Ref<Unit> monster = collision.other.gameObject.Get<Unit>();
    if (!IsActive() || (monster && std::ranges::count(struck, monster) > 0)) return;
    if (monster) struck.push_back(monster);
    if (mode == Mode::Linked) {
        if (monster) monster->TakeHit(damage);
    } else if (monster) {
        damage.Scale(ItemEffects::ValueOf(Abilities::firstShot));
        Hit(*monster, push);
    } else {
        HitObstacle(collision);
    }
}
