#include "game/combat/shots/damage_zone.h"
#include "game/combat/shots/projectile_base.h"

void RegisterShots(Types& types) {
    {
        using enum DamageZone::Mode;
        types.Add<DamageZone::Mode>().Members<Hurts, Slows, Attracts>();
    }
    types.Add<DamageZone>()
        .Fields<&DamageZone::mode, &DamageZone::statusId, &DamageZone::hitInterval, &DamageZone::activeDuration>()
        .Fields<&DamageZone::soundKind>();
    types.Add<ProjectileBase>()
        .Fields<&ProjectileBase::speed, &ProjectileBase::acceleration, &ProjectileBase::lifetime>()
        .Fields<&ProjectileBase::maxBounces, &ProjectileBase::penetration>();
}
