#include "game/combat/shots/projectile_base.h"
#include "engine/base/clock.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "engine/scene/scene.h"
#include "game/combat/names.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/damage_zone.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

void ProjectileBase::Awake() {
    ownCollider = gameObject.Get<Collider>();
    usual = {lifetime, homing, returnFlight, split};
}

void ProjectileBase::OnEnable() { ChooseSkin(); }

void ProjectileBase::ChooseSkin() {
    const Ref<Sprite> sprite = gameObject.GetInChildren<Sprite>();
    for (const ShotSkin& skin : skins) {
        if (skin.item ? !ItemEffects::HasItem(skin.item) : !PlayerSkillSet::Has(skin.skill)) continue;
        if (skin.item && sprite->picture == skin.picture) continue;  // the skins of two items take turns
        sprite->picture = skin.picture;
        if (const auto trail = gameObject.GetInChildren<Trail>())
            trail->startColor = skin.trailStart, trail->endColor = skin.trailEnd;
        return;
    }
}

void ProjectileBase::OnDisable() {
    lifetime = usual.lifetime;
    homing = usual.homing;
    returnFlight = usual.returnFlight;
    split = usual.split;
    speedFactor = 1;
    endOnExpire = false;
    onStep = onEnd = nullptr;
    statusIds.clear();
    ownCollider->SetEnabled(true);
}

// Flight.

void ProjectileBase::Launch() {
    launchTime = GameTime();
    bounceCount = 0;
    isReturning = false;
    if (gameObject.Parent() == &Service<Scene>().root)
        gameObject.SetParent(*PooledEffectGroup::get_Instance().effectHolder);
}

float ProjectileBase::Age() const { return static_cast<float>(GameTime() - launchTime); }
bool ProjectileBase::StaysOnBoard() const { return gameObject.layer != Layers::freeShot; }

static bool IsFarOff(Vec3 place) { return std::abs(place.x) > 14 || place.z < -10 || place.z > 160; }

void ProjectileBase::FixedUpdate() {
    if (Age() > lifetime) {
        if (endOnExpire) End();
        return ObjectPool::Recycle(gameObject);
    }
    if (StaysOnBoard() && IsFarOff(transform.Position())) return ObjectPool::Recycle(gameObject);
    if (returnFlight.enabled && Age() > returnFlight.outTime) {
        Halt();
        if (Age() > returnFlight.outTime + returnFlight.holdTime) ReturnToSource();
    }
    transform.localPosition += GameUtil::Forward(transform) * (speed * speedFactor * DeltaTime());
    speed += acceleration * DeltaTime();
    Steer();
    if (!IsActive()) return;  // it is back home
    if (split.enabled && split.delay >= 0 && Age() > split.delay) Split(split);
    if (const auto step = onStep) step();  // a copy, since it may end the shot
}

void ProjectileBase::Steer() {
    if (homing.enabled && homing.target) GameUtil::LookAt(transform, homing.target->transform.Position());
    if (!isReturning || !damage.source) return;
    const Vec3 home = damage.source->firePoint->transform.Position();
    GameUtil::LookAt(transform, home);
    if (glm::distance(transform.Position(), home) <= 1) ObjectPool::Recycle(gameObject);
}

void ProjectileBase::ReturnToSource() {
    speedFactor = 1;
    returnFlight.enabled = false;
    isReturning = true;
}

void ProjectileBase::ArmAfter(float seconds) {
    ownCollider->SetEnabled(false);
    Tweens::Start(ownCollider).FixedStep().Interval(seconds).Callback([this] { ownCollider->SetEnabled(true); });
}

void ProjectileBase::Split(const SplitSetting& how) {
    for (int i = 0; i < how.count; ++i) {
        const Quat turn = FromEuler({0, 360.0f / how.count * i + 90, 0});
        ProjectileBase* child = SpawnChild(how, transform.localPosition, transform.Rotation() * turn);
        if (!child) return;
        child->speed = how.childSpeed > 0 ? how.childSpeed : speed;
        child->ArmAfter(0.1f);  // or it would meet the others at once
        child->Launch();
    }
    if (penetration <= 0) ObjectPool::Recycle(gameObject);
}

ProjectileBase* ProjectileBase::SpawnChild(const SplitSetting& how, Vec3 place, Quat rotation) {
    const std::string& name = splitPrefab.empty() ? gameObject.name : splitPrefab;
    const auto object = ObjectPool::Spawn(name, gameObject.Parent(), place, rotation);
    if (!object) return nullptr;
    const auto child = object->Get<ProjectileBase>();
    child->damage = damage;
    child->damage.Scale(how.damageFactor).SetKind(IsHeroes() ? HitKind::Shot : HitKind::Attack);
    if (how.generations > 1) {
        child->split = how;
        --child->split.generations;
        child->split.childSpeed = 0;
    }
    return child.Get();
}

// Hits.

void ProjectileBase::End() {
    if (split.enabled && split.delay < 0) Split(split);
    if (const auto end = onEnd) end();
}

void ProjectileBase::OnCollisionEnter(const Collision& collision) {
    if (!IsActive()) return;  // it has just hit somebody else
    End();
    if (!hitSound.empty()) SoundManager::PlaySound(hitSound);
    const GameObject& struck = collision.other.gameObject;
    if (struck.layer == Layers::shotSink) return ObjectPool::Recycle(gameObject);
    if (struck.tag != Tags::hero) return HitObstacle(collision);
    struck.Get<Unit>()->TakeHit(damage);
    if (penetration == 0) ObjectPool::Recycle(gameObject);
}

bool ProjectileBase::IsHeroes() const { return damage.source && damage.source->gameObject.tag == Tags::hero; }

void ProjectileBase::HitObstacle(const Collision& collision) {
    if (Bounce(collision)) return;
    if (returnFlight.enabled) ReturnToSource();
    else ObjectPool::Recycle(gameObject);
    PlayHitEffect(collision.point);
}

bool ProjectileBase::Bounce(const Collision& collision) {
    const Vec3 way = GameUtil::Forward(transform);
    const Vec3 wall = GameUtil::Direction(GameUtil::WithY(collision.normal, 0));
    if (glm::dot(way, wall) > 0) return true;  // it has just left a wall beside this one
    if (bounceCount >= maxBounces) return false;
    ++bounceCount;
    if (IsHeroes()) damage.Scale(DataTable<AbilityRow>::Need(Abilities::bouncingShots).value);
    transform.SetRotation(GameUtil::LookRotation(glm::reflect(way, wall)));
    return true;
}

void ProjectileBase::PlayHitEffect(Vec3 point) {
    const std::string effect = "point/" + gameObject.name;
    if (ObjectPool::Has(effect)) EffectPlayer::SpawnAndPlay(effect, point);
}

Ref<DamageZone> ProjectileBase::SpawnZone(const std::string& name, DamageInfo hit, float height) const {
    const auto object = ObjectPool::Spawn(name, PooledEffectGroup::get_Instance().effectHolder,
                                          GameUtil::WithY(transform.Position(), height));
    const Ref<DamageZone> zone = object ? object->Get<DamageZone>() : nullptr;
    if (!zone) return nullptr;
    if (hit.effect.kind == EffectKind::Pull) hit.effect.point = transform.Position();
    zone->SetDamageInfo(hit);
    return zone;
}

void ProjectileBase::SpawnGroundEffect(const std::string& zone) {
    DamageInfo hit = damage;
    hit.SetKind(HitKind::Shot);
    SpawnZone(zone, hit, 0.2f);
}

void ProjectileBase::SpawnBlast(const std::string& name) {
    if (const auto zone = SpawnZone(name, damage, 0.1f)) zone->soundKind = hitSound.empty() ? 1 : 3;
}
