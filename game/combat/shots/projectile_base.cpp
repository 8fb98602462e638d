#include "game/combat/shots/projectile_base.h"
#include "engine/base/clock.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/names.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

Ref<ProjectileBase> Fire(const std::string& prefab, const ShotStart& start) {
    const Ref<GameObject> holder = PooledEffectGroup::get_Instance().effectHolder;
    const Quat rotation = glm::conjugate(holder->transform.Rotation()) * start.rotation;
    const auto object = ObjectPool::Spawn(prefab, holder, holder->transform.ToLocal(start.place), rotation);
    if (!object) return nullptr;
    ProjectileBase& shot = *object->Get<ProjectileBase>();
    if (start.speed) shot.speed = *start.speed;
    shot.damage = start.damage;
    shot.targetPoint = start.target.value_or(start.place);
    shot.statusIds.insert(shot.statusIds.end(), start.statusIds.begin(), start.statusIds.end());
    shot.randomSpeed = start.randomSpeed;
    shot.Launch();
    return shot;
}

ShotStart FromTheSky(Vec3 ground, const DamageInfo& damage, float angle) {
    const Vec3 up = FromEuler({0, 0, angle}) * Vec3(1, 0, 0);
    return {.place = ground + skyHeight * up, .rotation = GameUtil::LookRotation(-up), .damage = damage};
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
    Tweens::Kill(gameObject);
    onStep.Clear();
    onEnd.Clear();
}

// Flight.

void ProjectileBase::Launch() {
    launchTime = GameTime();
    bounceCount = 0;
    isReturning = false;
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
    transform.SetPosition(transform.Position() + GameUtil::Forward(transform) * (speed * speedFactor * DeltaTime()));
    speed += acceleration * DeltaTime();
    Steer();
    if (!IsActive()) return;  // it is back home
    if (split.enabled && split.delay >= 0 && Age() > split.delay) Split(split);
    onStep.Send();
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

void ProjectileBase::Split(const SplitSetting& how) {
    for (int i = 0; i < how.count; ++i) {
        const Quat turn = FromEuler({0, 360.0f / how.count * i + 90, 0});
        const ShotStart start{.place = transform.Position(),
                              .rotation = transform.Rotation() * turn,
                              .speed = how.childSpeed > 0 ? how.childSpeed : speed};
        if (!FireChild(how, start, 0.1f)) return;
    }
    if (penetration <= 0) ObjectPool::Recycle(gameObject);
}

Ref<ProjectileBase> ProjectileBase::FireChild(const SplitSetting& how, ShotStart start, float harmlessSeconds) {
    start.damage = damage;
    start.damage.Scale(how.damageFactor).SetKind(IsHeroes() ? HitKind::Shot : HitKind::Attack);
    const auto child = Fire(splitPrefabName.empty() ? gameObject.name : splitPrefabName, start);
    if (!child) return nullptr;
    if (how.generations > 1) {
        child->split = how;
        --child->split.generations;
        child->split.childSpeed = 0;
    }
    child->StayHarmless(harmlessSeconds);
    return child;
}

void ProjectileBase::StayHarmless(float seconds) {
    Collider& body = *gameObject.Get<Collider>();
    body.SetEnabled(false);
    Tweens::Start(gameObject).FixedStep().Interval(seconds).Callback([&body] { body.SetEnabled(true); });
}

// Hits.

void ProjectileBase::End() {
    if (split.enabled && split.delay < 0) Split(split);
    onEnd.Send();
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

void ProjectileBase::PlayStrikeSound(const Collision& collision) {
    GameObject& struck = collision.other.gameObject;
    if (struck.Get<Unit>() && struck.Find(Parts::drum)) SoundManager::PlaySound(Parts::drum);
}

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
    if (IsHeroes()) damage.Scale(ItemEffects::ValueOf(Abilities::bouncingShots));
    transform.SetRotation(GameUtil::LookRotation(glm::reflect(way, wall)));
    return true;
}

void ProjectileBase::PlayHitEffect(Vec3 point) {
    const std::string effect = "point/" + gameObject.name;
    if (ObjectPool::Has(effect)) EffectPlayer::SpawnAndPlay(effect, point);
}

Ref<DamageZone> ProjectileBase::LeaveZone(const std::string& zone, DamageInfo hit) const {
    if (hit.effect.kind == EffectKind::Pull) hit.effect.point = transform.Position();
    return DamageZone::Leave(zone, hit, transform.Position());
}

void ProjectileBase::SpawnGroundEffect(const std::string& zone) {
    DamageInfo hit = damage;
    hit.SetKind(HitKind::Shot);
    LeaveZone(zone, hit);
}

void ProjectileBase::SpawnBlast(const std::string& zone) {
    using enum DamageZone::SoundKind;
    if (const auto blast = LeaveZone(zone, damage)) blast->soundKind = hitSound.empty() ? Blast : None;
}
