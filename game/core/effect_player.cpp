#include "game/core/effect_player.h"
#include "engine/motion/tweens.h"
#include "game/core/effects.h"
#include "game/core/object_pool.h"

#include <fmt/format.h>

Ref<GameObject> EffectPlayer::PlayByName(const std::string& name, Ref<GameObject> target) {
    Ref<GameObject> effect = target ? target->FindBelow(name) : nullptr;
    if (!effect) effect = ObjectPool::Spawn(name, target);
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
    return effect;
}

static std::string PoolName(UnitFx kind) { return "unit/" + MemberName(kind); }

Ref<GameObject> EffectPlayer::PlayWithBase(HitFx kind, Ref<GameObject> target) {
    PlayByName("hit/" + MemberName(HitFx::Base), target);
    return PlayByName("hit/" + MemberName(kind), target);
}

Ref<GameObject> EffectPlayer::PlayIfRegistered(UnitFx kind, Ref<GameObject> target) {
    return ObjectPool::Has(PoolName(kind)) ? PlayByName(PoolName(kind), target) : nullptr;
}

Ref<GameObject> EffectPlayer::PlayAtPosition(UnitFx kind, Vec3 position) {
    return ObjectPool::Has(PoolName(kind)) ? SpawnAndPlay(PoolName(kind), position) : nullptr;
}

Ref<GameObject> EffectPlayer::PlayById(int ability, Ref<GameObject> hero) {
    const std::string name = fmt::format("ability/{}", ability);
    return ObjectPool::Has(name) ? PlayByName(name, hero) : nullptr;
}
