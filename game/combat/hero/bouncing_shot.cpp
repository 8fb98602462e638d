#include "game/combat/hero/bouncing_shot.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/player_controller.h"

constexpr float shareOfAttack = 0.08f;

void BouncingShot::OnCollisionEnter(const Collision& collision) {
    if (const auto unit = collision.other.gameObject.Get<Unit>()) {
        damage.amount = static_cast<int>(shareOfAttack * Hero().attack.current);
        unit->TakeHit(damage);
    } else {
        maxBounces = bounceCount + 1;
        Bounce(collision);
    }
}
