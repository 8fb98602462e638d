#include "game/combat/units/damage_zone.h"
#include "engine/base/clock.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "game/combat/units/aggro_trail.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/effects/effects.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/run/game_root.h"
#include "game/run/names.h"

Ref<DamageZone> DamageZone::Leave(const std::string& prefab, const DamageInfo& damage, Vec3 place, Quat rotation) {
    const auto object = PooledEffectGroup::Spawn(prefab, place, rotation);
    const Ref<DamageZone> zone = object ? object->Get<DamageZone>() : nullptr;
    if (zone) zone->SetDamageInfo(damage);
    return zone;
}

void DamageZone::SetDamageInfo(const DamageInfo& info) {
    damage = info;
    targetTag = info.source.isMonster ? Tags::hero : Tags::monster;
}

void DamageZone::Awake() { area = gameObject.Get<SphereCollider>(); }

void DamageZone::OnEnable() {
    area->SetEnabled(false);
    startTime = -1;
}

void DamageZone::Update() {
    if (startTime < 0) Begin();
}

void DamageZone::Begin() {
    startTime = GameTime();
    transform.SetPosition(GameUtil::WithY(transform.Position(), 0.1f));
    area->SetEnabled(true);
    Tweens::Start(gameObject).Interval(activeDuration).Callback([this] { area->SetEnabled(false); });

    const bool isLasting = GameUtil::HasLoopingParticles(gameObject);
    GameUtil::PlayEffect(gameObject);
    ObjectPool::RecycleAfter(gameObject, isLasting ? activeDuration : GameUtil::EffectLength(gameObject));
    if (mode == Mode::Hurts && soundKind == SoundKind::Blast) SoundManager::PlaySound(Sounds::blast);
    if (mode == Mode::Hurts && soundKind == SoundKind::Puddle) SoundManager::PlaySound(Sounds::puddle);
    const Ref<PooledEffectGroup>& group = GameRoot::get_Instance().effectGroup;
    if (isLasting && group) group->RegisterEffect(gameObject);
}

void DamageZone::OnTriggerEnter(Collider& other) {
    if (gameObject.tag == Tags::reactingZone && other.gameObject.tag == Tags::ignitingZone) return Ignite();
    if (other.gameObject.tag != targetTag) return;
    if (entryEvent >= 0)
        for (const Ref<Unit>& each : EntityList::get_Instance().Seen())
            if (const auto trail = each->gameObject.Get<AggroTrail>()) trail->FireTimedEvent(entryEvent);
    Unit& unit = *other.gameObject.Get<Unit>();
    if (mode == Mode::Slows) unit.ApplyStatusHits({StatusId::Frost});
    if (mode != Mode::Hurts) return;
    if (statusId == StatusId::None) {
        unit.TakeHit(damage);
        unit.zoneHitTimes[statusId] = GameTime();
    }
    if (statusId == StatusId::Frost) unit.ApplyStatusHits({statusId});
}

void DamageZone::Ignite() {
    Leave(Prefabs::firePuddle, damage, transform.Position());
    ObjectPool::Recycle(gameObject);
}

// Whether the interval has passed since the last time; if so, it begins anew.
static bool TakeTurn(Unit& unit, StatusId kind, float interval) {
    const auto [last, isFirst] = unit.zoneHitTimes.try_emplace(kind, GameTime());
    if (isFirst) return true;
    if (GameTime() - last->second <= interval) return false;
    last->second = GameTime();
    return true;
}

void DamageZone::OnTriggerStay(Collider& other) {
    if (other.gameObject.tag != targetTag) return;
    Unit& unit = *other.gameObject.Get<Unit>();
    if (mode == Mode::Attracts) Attract(unit);
    if (mode == Mode::Hurts) {
        HurtAgain(unit);
        const Vec3 way = GameUtil::Direction(GameUtil::WithY(unit.transform.Position() - transform.Position(), 0));
        if (!unit.pushImmune)
            unit.transform.SetPosition(unit.transform.Position() + way * (pushStrength * DeltaTime()));
    }
    if (statusId == StatusId::Poison && TakeTurn(unit, statusId, poisonInterval)) unit.ApplyStatusHits({statusId});
    for (ZoneEffectEntry& each : effects) {
        if (each.lastTime != GameTime() && GameTime() - each.lastTime <= each.interval) continue;
        each.lastTime = GameTime();  // for all who stand in it now
        HitEffect effect = Unit::LastingEffect(each.kind, each.duration);
        effect.value = each.value;
        unit.ApplyEffect(std::move(effect));
    }
}

void DamageZone::HurtAgain(Unit& unit) {
    if (targetTag == Tags::monster) {
        const bool alsoPoisons = statusId == StatusId::Poison;  // on a clock of its own
        if (!TakeTurn(unit, alsoPoisons ? StatusId::None : statusId, hitInterval)) return;
        damage.statusId = statusId;
        unit.TakeHit(damage);
    } else if (statusId == StatusId::Frost) {
        Attract(unit);
    } else if (statusId == StatusId::Burn || statusId == StatusId::Lightning) {  // the hero has time to leave
        if (GameTime() - startTime >= hitInterval && TakeTurn(unit, statusId, hitInterval))
            unit.ApplyStatusHits({statusId});
    }
}

void DamageZone::Attract(Unit& unit) {
    const bool taunts = statusId == StatusId::Frost;
    unit.ConsiderTarget({damage.source, gameObject, taunts ? 0 : targetPriority, taunts ? tauntPriority : 0});
}

void DamageZone::OnTriggerExit(Collider& other) {
    if (mode == Mode::Attracts && other.gameObject.tag == targetTag)
        other.gameObject.Get<Unit>()->ForgetTarget(gameObject);
}

void DamageZone::OnDisable() {
    Tweens::Kill(gameObject);
    area->SetEnabled(false);
}
