#include "game/combat/shots/explosive.h"
#include "game/combat/shots/lobbed_bomb.h"
#include "game/combat/shots/tag_hit_projectile.h"
#include "game/combat/shots/volley.h"

void RegisterShots(Types& types) {
    types.Add<HomingSetting>().Fields<&HomingSetting::enabled>();
    types.Add<ReturnSetting>().Fields<&ReturnSetting::enabled, &ReturnSetting::outTime, &ReturnSetting::holdTime>();
    types.Add<SplitSetting>()
        .Fields<&SplitSetting::enabled, &SplitSetting::count, &SplitSetting::damageFactor>()
        .Fields<&SplitSetting::generations, &SplitSetting::delay, &SplitSetting::childSpeed>();
    types.Add<ShotSkin>()
        .Fields<&ShotSkin::skill, &ShotSkin::item, &ShotSkin::picture, &ShotSkin::trailStart, &ShotSkin::trailEnd>();
    types.Add<ProjectileBase>()
        .Fields<&ProjectileBase::speed, &ProjectileBase::acceleration, &ProjectileBase::lifetime>()
        .Fields<&ProjectileBase::maxBounces, &ProjectileBase::penetration, &ProjectileBase::returnFlight>()
        .Fields<&ProjectileBase::split, &ProjectileBase::splitPrefabName, &ProjectileBase::hitSound>()
        .Fields<&ProjectileBase::skins, &ProjectileBase::homing, &ProjectileBase::speedFactor>()
        .Fields<&ProjectileBase::statusIds, &ProjectileBase::endOnExpire>()
        .Methods<&ProjectileBase::SpawnGroundEffect, &ProjectileBase::SpawnBlast>();
    types.Add<TagHitProjectile, ProjectileBase>().Fields<&TagHitProjectile::targetTag>();
    types.Add<LobbedBomb, ProjectileBase>()
        .Fields<&LobbedBomb::isLobbed, &LobbedBomb::aimAtTarget, &LobbedBomb::explodes, &LobbedBomb::blastPrefab>()
        .Fields<&LobbedBomb::arcHeight, &LobbedBomb::gravityCap, &LobbedBomb::tumble, &LobbedBomb::groundScale>()
        .Fields<&LobbedBomb::topScale, &LobbedBomb::topHeight, &LobbedBomb::arcHeightFactor>();
    types.Add<SummonCometInfo>().Fields<&SummonCometInfo::angle, &SummonCometInfo::cometObj>();
    types.Add<Explosive>()
        .Fields<&Explosive::delay, &Explosive::zonePrefab, &Explosive::comet, &Explosive::mode, &Explosive::flag>();
    types.Add<Volley>()
        .Fields<&Volley::forwardShots, &Volley::forwardFanPairs, &Volley::sideShotPairs>()
        .Fields<&Volley::backFanPairs, &Volley::backShots, &Volley::lines>();
}
