#include "game/core/effects/state_loop_sound.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/sound/sound.h"
#include "game/core/sound_manager.h"

void StateLoopSound::Awake() {
    const auto animator = gameObject.Get<Animator>();
    animator->onStateEnter.Add(this, [this](const Clip& entered) {
        const std::string* sound = sounds.Find(entered.name);
        if (!sound) return;
        Stop();
        clip = entered.name;
        source = SoundManager::PlayLoop(*sound);
    });
    animator->onStateExit.Add(this, [this](const Clip& left) {
        if (left.name == clip) Stop();
    });
}

void StateLoopSound::Stop() {
    if (source) source->Stop();
    source = nullptr;
    clip.clear();
    mutedByPause = false;
}

// Others may have the source meanwhile. In slow motion it stays silent after a pause.
void StateLoopSound::Update() {
    const float timeScale = Service<Clock>().TimeScale();
    if (source && timeScale == 0) {
        source->Stop();
        source = nullptr;
        mutedByPause = true;
    } else if (mutedByPause && timeScale == 1) {
        source = SoundManager::PlayLoop(*sounds.Find(clip));
        mutedByPause = false;
    }
}
