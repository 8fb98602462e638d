#include "game/core/effects/effects.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/picture/picture.h"
#include "game/core/object_pool.h"
#include "game/run/names.h"

#include <algorithm>

void GameUtil::PlayEffect(GameObject& effect) {
    effect.SetActive(true);
    for (const auto& each : effect.GetAllInChildren<Particles>()) each->Play();
}

static void StopNow(GameObject& effect) {
    for (const auto& each : effect.GetAllInChildren<Particles>()) each->Stop();
    effect.SetActive(false);
}

void GameUtil::StopEffect(Ref<GameObject> effect, float delay) {
    if (!effect) return;
    if (delay == 0) return StopNow(*effect);
    Tweens::Start(effect).Interval(delay).Callback([effect] { StopNow(*effect); });
}

bool GameUtil::HasLoopingParticles(const GameObject& effect) {
    const auto all = effect.GetAllInChildren<Particles>(false);
    return std::any_of(all.begin(), all.end(), [](const auto& each) { return each->loop; });
}

float GameUtil::EffectLength(const GameObject& effect) {
    float length = 0;
    for (const auto& each : effect.GetAllInChildren<Particles>(false))
        length = std::max(length, each->duration + each->lifetime.to + each->delay.to);
    return length;
}

void GameUtil::ReleaseWhenDone(GameObject& effect, bool toPool) {
    if (HasLoopingParticles(effect)) return;
    Tweens::Start(effect).Interval(EffectLength(effect)).Callback([&effect, toPool] {
        if (toPool) ObjectPool::Recycle(effect);
        else StopNow(effect);
    });
}

void GameUtil::ScaleEffect(GameObject& effect, float scale) {
    for (const auto& each : effect.GetAllInChildren<Particles>(false)) {
        GameObject& object = each->gameObject;
        if (object.tag == Tags::scaledRadius) each->radius = Value(object.name).As<float>() * scale;
        else object.transform.localScale = Vec3(scale);
    }
}

float GameUtil::GetClipLength(const Ref<Animator>& animator, const std::string& clip) {
    const Clip* found = animator ? animator->FindClip(clip) : nullptr;
    return found ? found->length : 0;
}

static void ScaleThrough(Ref<GameObject> object, std::initializer_list<float> scales) {
    Timeline& timeline = Tweens::Start(object);
    for (const float scale : scales) timeline.Append(ScaleTo(object, scale).In(0.1f));
}

void GameUtil::PunchScale(Ref<GameObject> object) {
    if (object) ScaleThrough(object, {1.05f, 0.95f, 1});
}

void GameUtil::PulseScale(Ref<GameObject> object) {
    if (!object) return;
    const float scale = object->transform.localScale.x;
    ScaleThrough(object, {scale * 1.05f, scale * 0.95f, scale, scale * 1.05f});
}
