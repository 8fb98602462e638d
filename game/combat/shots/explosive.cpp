#include "game/combat/shots/explosive.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/combat/shots/projectile_base.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/names.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"

Ref<Explosive> Explosive::Drop(const std::string& prefab, const DamageInfo& damage, Vec3 place) {
    const auto object = PooledEffectGroup::Spawn(prefab, GameUtil::WithY(place, 0.2f));
    const Ref<Explosive> explosive = object ? object->Get<Explosive>() : nullptr;
    if (explosive) explosive->damage = damage;
    return explosive;
}

void Explosive::OnEnable() { spawnTime = GameTime(); }

void Explosive::Update() {
    if (GameTime() - spawnTime >= delay) Detonate();
}

void Explosive::Detonate() {
    if (mode == Mode::Zone) SpawnZone();
    if (mode == Mode::Comet) SpawnComet();
    ObjectPool::Recycle(gameObject);
}

void Explosive::SpawnZone() const {
    const auto zone = DamageZone::Leave(zonePrefab, damage, transform.Position());
    if (zone) zone->soundKind = flag ? DamageZone::SoundKind::Blast : DamageZone::SoundKind::None;
}

void Explosive::SpawnComet() const {
    const Vec3 ground = GameUtil::WithY(transform.Position(), 0);
    const auto shot = Fire(comet.cometObj, FromTheSky(ground, damage, comet.angle));
    if (!shot) return;
    shot->speedFactor = Service<Random>().Range(0.8f, 1.2f);
    shot->onEnd.Add([] { SoundManager::PlaySound(Sounds::landing); });
    EffectPlayer::WarnAt(ground, skyHeight / (shot->speed * shot->speedFactor), transform.localScale.x);
}
