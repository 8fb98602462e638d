#include "game/combat/hero/area_damage.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/run/names.h"

void AreaDamage::Leave(Mode mode, Vec3 place) {
    const auto object = PooledEffectGroup::Spawn(Prefabs::landingArea, place);
    if (!object) return;
    AreaDamage& area = *object->Get<AreaDamage>();
    area.mode = mode;
    area.Begin();
}

void AreaDamage::Begin() {
    gameObject.Get<SphereCollider>()->radius = radius;
    ObjectPool::RecycleAfter(gameObject, lifetime);
    if (mode == Mode::Blast) FireSparks();
}

// Each further copy of the ability multiplies their damage.
void AreaDamage::FireSparks() {
    const ItemEffects& items = ItemEffects::get_Instance();
    const double factor =
        std::pow(ItemEffects::ValueOf(Abilities::landingBlast), items.counts.Find(Abilities::landingBlast)->count);
    DamageInfo hit{
        .amount = static_cast<int>(factor * Hero().attack.current), .source = Hero(), .allowLifesteal = true};
    hit.SetKind(HitKind::Attack);
    ItemEffects::FirePattern({.prefab = Prefabs::landingSpark,
                              .directions = items.bonus1005,
                              .damage = hit,
                              .middle = transform.Position() + Vec3(0, 1, 0),
                              .distance = 5});
}

void AreaDamage::OnTriggerEnter(Collider& other) {
    if (mode != Mode::Push || other.gameObject.tag != Tags::monster) return;
    const Vec3 way = GameUtil::WithY(other.transform.Position() - transform.Position(), 0);
    other.gameObject.Get<Unit>()->Knockback(GameUtil::Direction(way) * (5.0f * Hero().stats.pushForce));
}

void AreaDamage::OnDisable() { Tweens::Kill(gameObject); }
