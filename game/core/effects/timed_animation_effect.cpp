#include "game/core/effects/timed_animation_effect.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "game/core/effects/effects.h"
#include "game/core/object_pool.h"

void TimedAnimationEffect::Awake() { animator = gameObject.GetInChildren<Animator>(); }

void TimedAnimationEffect::OnEnable() { startTime = GameTime(); }

void TimedAnimationEffect::Play(std::function<void()> onStrike, float seconds, float delay) {
    strike = std::move(onStrike);
    animator->speed = 1;
    const double waited = GameTime() - startTime;
    Tweens::Start(gameObject)
        .Interval(std::max(delay - static_cast<float>(waited), 0.0f))
        .Callback([this, seconds] {
            animator->speed = GameUtil::GetClipLength(animator, clip) / seconds;
            animator->Play(clip);
        })
        .Interval(seconds)
        .Callback([this] { ObjectPool::Recycle(gameObject); });
}

void TimedAnimationEffect::Strike() {
    if (strike) strike();
}

void TimedAnimationEffect::OnDisable() {
    Tweens::Kill(gameObject);
    strike = nullptr;
}
