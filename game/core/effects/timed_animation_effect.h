#pragma once

#include "engine/scene/component.h"

class Animator;

// An object of the pool that does one thing in its place and is gone: a clip, stretched to the time that it is given.
class TimedAnimationEffect : public Component {
public:
    std::string clip;

    void Play(std::function<void()> onStrike, float seconds, float delay = 0);  // `delay` counts from its OnEnable
    void Strike();                                                              // the clip's event

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Animator> animator;
    std::function<void()> strike;
    double startTime = 0;
};
