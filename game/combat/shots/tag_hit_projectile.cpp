#include "game/combat/shots/tag_hit_projectile.h"
#include "engine/physics/physics.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"

void TagHitProjectile::OnTriggerEnter(Collider& other) {
    if (!IsActive()) return;  // it has just met something else
    if (other.gameObject.tag != targetTag) return ObjectPool::Recycle(gameObject);
    SoundManager::PlaySound(hitSound);
    Unit& unit = *other.gameObject.Get<Unit>();
    unit.TakeHit(damage);
    unit.ApplyStatusHits(statusIds);
}
