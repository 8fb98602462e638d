#include "game/core/effects/effect_player.h"
#include "engine/motion/tweens.h"
#include "game/core/effects/effects.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/effects/timed_animation_effect.h"
#include "game/core/names.h"
#include "game/core/object_pool.h"
#include "game/run/game_root.h"

#include <fmt/format.h>

static Ref<GameObject> FreeEffects() {  // they go when the room is left
    const Ref<PooledEffectGroup> group = GameRoot::get_Instance().effectGroup;
    return group ? group->effectHolder : nullptr;
}

Ref<GameObject> EffectPlayer::PlayByName(const std::string& name, Ref<GameObject> target) {
    Ref<GameObject> effect = target ? target->FindBelow(name) : nullptr;
    if (!effect) effect = ObjectPool::Spawn(name, target ? target : FreeEffects());
    if (!effect) return nullptr;
    Tweens::Kill(effect);  // the end of its last time
    GameUtil::PlayEffect(*effect);
    GameUtil::ReleaseWhenDone(*effect, !target);
    return effect;
}

Ref<GameObject> EffectPlayer::SpawnAndPlay(const std::string& name, Vec3 position, Quat rotation) {
    const Ref<GameObject> effect = PlayByName(name);
    if (!effect) return nullptr;
    effect->transform.localPosition = position;
    effect->transform.localRotation = rotation;
    if (const auto group = GameRoot::get_Instance().effectGroup) group->RegisterEffect(*effect);
    return effect;
}

static std::string PoolName(HitEffectKind kind) { return fmt::format(Effects::hit, MemberName(kind)); }
static std::string PoolName(UnitEffectKind kind) { return fmt::format(Effects::unit, MemberName(kind)); }

Ref<GameObject> EffectPlayer::PlayWithBase(HitEffectKind kind, Ref<GameObject> target) {
    PlayByName(PoolName(HitEffectKind::Base), target);
    return PlayByName(PoolName(kind), target);
}

Ref<GameObject> EffectPlayer::PlayIfRegistered(UnitEffectKind kind, Ref<GameObject> target) {
    return ObjectPool::Has(PoolName(kind)) ? PlayByName(PoolName(kind), target) : nullptr;
}

Ref<GameObject> EffectPlayer::PlayAtPosition(UnitEffectKind kind, Vec3 position) {
    return ObjectPool::Has(PoolName(kind)) ? SpawnAndPlay(PoolName(kind), position) : nullptr;
}

Ref<GameObject> EffectPlayer::PlayById(int ability, Ref<GameObject> hero) {
    const std::string name = fmt::format(Effects::ability, ability);
    return ObjectPool::Has(name) ? PlayByName(name, hero) : nullptr;
}

Ref<GameObject> EffectPlayer::WarnAt(Vec3 place, float seconds, float size) {
    const auto ring = ObjectPool::Spawn(Effects::warning, FreeEffects(), {place.x, 0.35f, place.z});
    if (!ring) return nullptr;
    ring->transform.localScale = Vec3(size);
    ring->Get<TimedAnimationEffect>()->Play({}, seconds);
    return ring;
}
