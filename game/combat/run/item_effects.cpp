#include "game/combat/run/item_effects.h"
#include "game/combat/shots/projectile_base.h"
#include "game/combat/shots/volley.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/object_pool.h"

bool AbilityRow::ParseField(const FieldDescriptor& field) {
    if (field.isRowEnd) value /= 1000, hpFactor /= 100;
    return false;
}

static Volley Ring(int directions) {
    if (directions == 2) return {.backShots = 1};
    if (directions == 8) return {.forwardFanPairs = 1, .sideShotPairs = 1, .backFanPairs = 1, .backShots = 1};
    return {.sideShotPairs = 1, .backShots = 1};
}

void ItemEffects::FirePattern(const Pattern& pattern) {
    for (const auto& [yaw, offset] : Ring(pattern.directions).Shots()) {
        const Quat rotation = FromEuler({0, yaw, 0});
        const Vec3 way = rotation * Vec3(0, 0, 1);
        const Vec3 start = way / (std::abs(way.x) + std::abs(way.z)) * pattern.distance;  // on a square on its tip
        const auto object = ObjectPool::Spawn(pattern.prefab, PooledEffectGroup::get_Instance().effectHolder,
                                              pattern.middle + offset + start, rotation);
        if (!object) return;
        ProjectileBase& shot = *object->Get<ProjectileBase>();
        shot.speed = pattern.damage.source->bulletSpeed;
        shot.damage = pattern.damage;
        shot.maxBounces = pattern.bounces;
        shot.Launch();
    }
}
