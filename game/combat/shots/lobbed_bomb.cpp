#include "game/combat/shots/lobbed_bomb.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/picture/picture.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/names.h"
#include "game/core/effects/effect_player.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

void LobbedBomb::Launch() {
    ProjectileBase::Launch();
    climb = gravity = 0;
    if (isLobbed) Lob();
}

// The bomb comes down at its target after distance / speed, whatever the height of its arc.
void LobbedBomb::Lob() {
    const Vec3 place = transform.Position();
    if (aimAtTarget) GameUtil::LookAt(transform, targetPoint);
    if (randomSpeed) speed *= 1 + Service<Random>().Range(-0.3f, 0.0f);
    const float distance = glm::distance(GameUtil::WithY(place, 0), GameUtil::WithY(targetPoint, 0));
    const float height = arcHeight * arcHeightFactor;
    const float fall = place.y + 2 * height + 2 * std::sqrt((place.y + height) * height);
    gravity = std::min(2 * speed * speed * fall / (distance * distance), gravityCap);
    climb = std::sqrt(2 * gravity * height);
    flightTime = std::sqrt(2 * fall / gravity);
    speed = distance / flightTime;  // slower where the gravity has its limit, or it would fly beyond
    if (explodes && gameObject.layer == Layers::monsterShot) EffectPlayer::WarnAt(targetPoint, flightTime);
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
    const auto ball = gameObject.GetInChildren<Sprite>();
    ball->transform.localScale = Vec3(glm::mix(groundScale, topScale, transform.Position().y / topHeight));
    if (flightTime > 0) ball->turn = -45 + 90 * Age() / flightTime;
}

void LobbedBomb::OnCollisionEnter(const Collision& collision) {
    if (!explodes) ProjectileBase::OnCollisionEnter(collision);
    else if (IsActive()) Explode();
}

void LobbedBomb::Explode() {
    if (!hitSound.empty()) SoundManager::PlaySound(hitSound);
    SpawnBlast(blastPrefab);
    const int attack = damage.source ? damage.source->attack.current : 0;
    for (const ExtraBlast& each : extraBlasts) {
        const DamageInfo hit{.amount = RoundToInt(each.damageFactor * attack), .source = damage.source};
        if (const auto zone = LeaveZone(each.prefab, hit)) zone->activeDuration = each.duration;
    }
    End();
    EventBus::Send(Events::bombExploded, gameObject.id);
    ObjectPool::Recycle(gameObject);
}

// Its children hop away in all directions.
void LobbedBomb::Split(const SplitSetting& how) {
    Random& random = Service<Random>();
    const Vec3 place = GameUtil::WithY(transform.Position(), 0);
    for (int i = 0; i < how.count; ++i) {
        const float speed = random.Range(4.0f, 8.0f);
        const Vec3 target = place + FromEuler({0, random.Range(0.0f, 360.0f), 0}) * Vec3(0, 0, 4);
        if (!FireChild(how, {.place = place, .speed = speed, .target = target}, 0.5f)) return;
    }
}

void LobbedBomb::OnDisable() {
    ProjectileBase::OnDisable();
    extraBlasts.clear();
}
