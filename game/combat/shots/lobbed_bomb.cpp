#include "game/combat/shots/lobbed_bomb.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/picture/picture.h"
#include "game/combat/names.h"
#include "game/combat/shots/damage_zone.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"

#include <glm/geometric.hpp>

void LobbedBomb::Launch() {
    ProjectileBase::Launch();
    blasts.clear();
    climb = gravity = 0;
    if (isLobbed) Lob();
}

// It comes down at its target after distance / speed, whatever the height of its arc.
void LobbedBomb::Lob() {
    const Vec3 place = transform.Position();
    if (aimAtTarget) GameUtil::LookAt(transform, targetPoint);
    if (randomSpeed) speed *= 1 + Service<Random>().Range(-0.3f, 0.0f);
    const float distance = glm::distance(GameUtil::WithY(place, 0), GameUtil::WithY(targetPoint, 0));
    const float height = arcHeight * arcHeightFactor;
    const float fall = place.y + 2 * height + 2 * std::sqrt((place.y + height) * height);
    gravity = std::min(2 * speed * speed * fall / (distance * distance), maxGravity);
    climb = std::sqrt(2 * gravity * height);
    flightTime = distance / speed;
}

void LobbedBomb::FixedUpdate() {
    ProjectileBase::FixedUpdate();
    if (!IsActive()) return;
    transform.localPosition.y += (climb - gravity * DeltaTime() / 2) * DeltaTime();
    climb -= gravity * DeltaTime();
    if (isLobbed && tumble) Tumble();
    if (explodes && transform.Position().y < 0) Explode();
}

void LobbedBomb::Tumble() {
    const auto figure = gameObject.GetInChildren<Figure>();
    if (!figure) return;
    figure->transform.localScale = Vec3(glm::mix(groundScale, topScale, transform.Position().y / topHeight));
    if (flightTime > 0) figure->lean = -45 + 90 * Age() / flightTime;
}

void LobbedBomb::OnCollisionEnter(const Collision& collision) {
    if (!explodes) ProjectileBase::OnCollisionEnter(collision);
    else if (IsActive()) Explode();
}

void LobbedBomb::Explode() {
    const auto spawn = [this](const std::string& prefab, DamageInfo hit) {
        const auto zone = SpawnZone(prefab, 0.1f);
        if (!zone) return zone;
        if (hit.effect.kind == EffectKind::Pull) hit.effect.point = transform.Position();
        zone->SetDamageInfo(hit);
        blasts.push_back(zone);
        return zone;
    };
    if (!hitSound.empty()) SoundManager::PlaySound(hitSound);
    if (const auto zone = spawn(blastPrefab, damage)) zone->soundKind = hitSound.empty() ? 1 : 3;
    for (const ExtraBlast& each : extraBlasts) {
        const int attack = damage.source ? damage.source->attack.current : 0;
        const auto zone =
            spawn(each.prefab, {.amount = RoundToInt(each.damageFactor * attack), .source = damage.source});
        if (zone) zone->activeDuration = each.duration;
    }
    End();
    EventBus::Send(Events::bombExploded, gameObject.id);
    ObjectPool::Recycle(gameObject);
}

// Its children hop away in all directions.
void LobbedBomb::Split(const SplitSetting& how) {
    SplitSetting next = how;
    --next.generations;
    for (int i = 0; i < how.count; ++i) {
        const Vec3 place = GameUtil::WithY(transform.localPosition, 0);
        const auto object =
            ObjectPool::Spawn(splitPrefab.empty() ? gameObject.name : splitPrefab, gameObject.Parent(), place);
        if (!object) return;
        LobbedBomb& child = *object->Get<LobbedBomb>();
        child.speed = Service<Random>().Range(4.0f, 8.0f);
        child.targetPoint = place + FromEuler({0, Service<Random>().Range(0.0f, 360.0f), 0}) * Vec3(0, 0, 4);
        child.damage = damage;
        child.damage.Scale(how.damageFactor).SetKind(IsHeroes() ? HitKind::Shot : HitKind::Attack);
        if (next.generations > 0) child.split = next;
        child.ArmAfter(0.5f);
        child.Launch();
    }
}

void LobbedBomb::OnDisable() {
    ProjectileBase::OnDisable();
    extraBlasts.clear();
    arcHeightFactor = 1;
}
