#include "game/combat/units/clip_events.h"
#include "engine/motion/animator.h"
#include "engine/picture/picture.h"
#include "game/combat/units/actor_base.h"
#include "game/core/effects/effect_player.h"
#include "game/core/effects/effects.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"

void PlaySound(ActorBase& actor, const std::string& sound) {
    SoundManager::PlaySoundAt(sound, actor.transform.Position());
}

void SpawnEffect(ActorBase& actor, const std::string& effect, float ahead, float right, float yaw) {
    const Transform& from = actor.transform;
    const Vec3 place = from.Position() + GameUtil::Forward(from) * ahead + GameUtil::Right(from) * right;
    EffectPlayer::SpawnAndPlay(effect, place, from.Rotation() * FromEuler({0, yaw, 0}));
}

void AttachEffect(ActorBase& actor, const std::string& effect) { EffectPlayer::PlayByName(effect, actor.gameObject); }

void PlayChildEffect(ActorBase& actor, int index) {
    actor.animator->gameObject.GetAllInChildren<Particles>().at(index)->Play();
}

void SpawnAfterimage(ActorBase& actor, const std::string& name) {
    const Transform& body = actor.animator->transform;  // which the clip moves
    const auto image = PooledEffectGroup::Spawn(name, body.Position(), body.Rotation());
    const auto animator = image ? image->GetInChildren<Animator>() : nullptr;
    if (!animator) return;
    animator->speed = actor.animator->StateSpeed() * actor.animator->speed;
    animator->Play(name);
    ObjectPool::RecycleAfter(*image, GameUtil::GetClipLength(animator, name) / animator->speed);
}
