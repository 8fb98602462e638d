#include "game/combat/shots/projectile_base.h"
#include "engine/base/clock.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"

void ProjectileBase::Launch() { launchTime = GameTime(); }

void ProjectileBase::FixedUpdate() {
    if (GameTime() - launchTime > lifetime) return ObjectPool::Recycle(gameObject);
    transform.localPosition += GameUtil::Forward(transform) * (speed * speedFactor * DeltaTime());
    speed += acceleration * DeltaTime();
    if (onStep) onStep();
}
