#pragma once

#include "engine/base/services.h"
#include "engine/scene/component.h"

// Plays a clip: a file below assets/sounds, without its ending.
class AudioSource : public Component {
public:
    std::string clip;
    bool loop = false;
    float volume = 1;
    float pitch = 1;

    void Play();  // `clip`, from its start; an empty one is idle at once
    void Stop();
    bool IsPlaying() const;
    void PlayOneShot(const std::string& clip, float volume = 1);  // beside whatever this source plays

    void Update() override;  // passes on changed values
    void OnDisable() override;
};

// The sound device. Without one, sources keep their state and stay silent.
class Sound {
public:
    explicit Sound(bool silent);
    ~Sound();

    static float Length(const std::string& clip);  // seconds; 0 when there is no such clip
    void SetPaused(bool paused);                   // while the window is minimised
};
