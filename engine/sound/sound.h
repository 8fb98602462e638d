#pragma once

#include "engine/base/services.h"
#include "engine/base/signal.h"
#include "engine/scene/component.h"

#include <map>

// Plays a clip: a file below assets/sounds, without its ending, or a piece that the build renders: "music/home".
class AudioSource : public Component {
public:
    std::string clip;
    bool loop = false;
    float volume = 1;
    float pitch = 1;
    float side = 0;  // from which it comes: -1 is left, 1 is right

    void Play();                                          // `clip`, from its start; an empty one is idle at once
    void FadeTo(const std::string& clip, float seconds);  // plays it, while the old one dies away
    void Stop();                                          // one-shots, too
    bool IsPlaying() const;
    float TimeLeft() const;  // seconds of the clip that began last; a loop never gets shorter
    void PlayOneShot(const std::string& clip, float volume = 1);  // beside whatever this source plays

    void Awake() override;
    void Update() override;  // passes on changed values
    void OnDisable() override;

private:
    class Stream;
    struct Voice {
        bool oneShot;
        float volume;                              // times that of the source
        float left;                                // seconds of the clip
        unsigned id = 0;                           // of the device; 0 when it is silent
        float growth = 0;                          // of the volume, a second: above 0 it fades in, below it dies away
        std::shared_ptr<Stream> stream = nullptr;  // of a long clip
    };
    void Begin(const std::string& name, bool oneShot, float share);
    void Connect(Voice& voice, const std::string& name) const;  // to the device, if there is one
    static void Disconnect(Voice& voice);
    void PassOn(const Voice& voice) const;  // to the device
    void End(bool (*which)(const Voice& voice));
    std::vector<Voice> voices;
};

// The sound device. Without one, sources keep their state and stay silent.
class Sound {
public:
    explicit Sound(bool silent);
    ~Sound();

    static float Length(const std::string& clip);  // seconds; 0 when there is no such clip
    void SetPaused(bool paused);                   // while the window is minimised
    void Update();                                 // part of a frame: opens the device anew after it has failed

    Signal<const std::string&> onPlay;  // a clip starts
    Signal<> onLoss;                    // the device has failed, and is about to be closed

private:
    friend class AudioSource;
    struct Clip {
        float length = 0;
        unsigned buffer = 0;  // of the device; none for a long one
    };
    const Clip& Load(const std::string& name);
    void Open();
    void Close();

    std::map<std::string, Clip> clips;
    void* device = nullptr;  // null: silent
    void* context = nullptr;
    std::optional<double> nextLook;  // at the device, by Clock::sinceBoot; none: it never had one
};
