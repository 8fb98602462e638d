#include "game/core/sound_manager.h"
#include "engine/motion/tweens.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "engine/system/preferences.h"
#include "game/services/ads/remote_config.h"

#include <algorithm>

static constexpr auto musicVolumeKey = "music_volume";
static constexpr auto soundVolumeKey = "sound_volume";
static constexpr int mostOfOneKind = 4;

void SoundManager::SetUp() {
    GameObject& host = Service<Scene>().root.AddChild("SoundManager");
    host.survivesSceneLoad = true;
    musicSource = host.Add<AudioSource>();
    musicSource->loop = true;
    musicSource->volume = Preferences::GetFloat(musicVolumeKey, usualMusicVolume);
    const float volume = Preferences::GetFloat(soundVolumeKey, 1);
    oneShotSource = host.Add<AudioSource>();
    oneShotSource->volume = volume;
    for (Ref<AudioSource>& each : effectSources) {
        each = host.Add<AudioSource>();
        each->volume = volume;
    }
    Service<Scene>().loaded.Add({}, StopAll);
    Service<RemoteConfig>().adShown.Add({}, [](auto&) { SilenceMusic(true); });
    Service<RemoteConfig>().adClosed.Add({}, [](auto&&...) { SilenceMusic(false); });
}

Ref<AudioSource> SoundManager::FindIdle() const {
    for (const Ref<AudioSource>& each : effectSources)
        if (!each->IsPlaying()) return each;
    return nullptr;
}

static Ref<AudioSource> Start(Ref<AudioSource> source, const std::string& name, bool loop, float pitch = 1) {
    if (!source) return nullptr;
    Tweens::Kill(source);  // the end of a loop that was stopped before its time
    source->SetEnabled(true);
    source->clip = name;
    source->loop = loop;
    source->pitch = pitch;
    source->Play();
    return source;
}

Ref<AudioSource> SoundManager::PlaySound(const std::string& name) {
    SoundManager& all = Service<SoundManager>();
    const auto sameKind = std::count_if(all.effectSources.begin(), all.effectSources.end(),
                                        [&](const auto& each) { return each->IsPlaying() && each->clip == name; });
    const float pitch = 0.97f + 0.03f * static_cast<float>(all.played++ % 3);  // no two in a row are alike
    return sameKind < mostOfOneKind ? Start(all.FindIdle(), name, false, pitch) : nullptr;
}

Ref<AudioSource> SoundManager::PlayLoop(const std::string& name) {
    return Start(Service<SoundManager>().FindIdle(), name, true);
}

void SoundManager::PlayLoopFor(const std::string& name, float seconds) {
    if (const auto source = PlayLoop(name))
        Tweens::Start(source).Interval(seconds).Callback([source] { source->Stop(); });
}

void SoundManager::PlayOneShot(const std::string& name) { Service<SoundManager>().oneShotSource->PlayOneShot(name); }

void SoundManager::PlayOneShotWithPitch(const std::string& name, float pitch) {
    if (Sound::Length(name) == 0) return;
    Service<SoundManager>().oneShotSource->pitch = pitch;
    PlayOneShot(name);
}

void SoundManager::SetMusicClip(const std::string& name) {
    AudioSource& musicSource = *Service<SoundManager>().musicSource;
    const float seconds = name.empty() ? 0.5f : 1;  // silent before the next scene is there
    if (musicSource.clip != name || !musicSource.IsPlaying()) musicSource.FadeTo(name, seconds);
}

void SoundManager::StopMusic() { Service<SoundManager>().musicSource->Stop(); }

void SoundManager::StopAll() {
    for (const auto& each : Service<SoundManager>().musicSource->gameObject.GetAllInChildren<AudioSource>(false))
        each->Stop();
}

void SoundManager::SetMusicVolume(float volume) {
    Service<SoundManager>().musicSource->volume = volume;
    Preferences::Set(musicVolumeKey, volume);
}

void SoundManager::SetSoundVolume(float volume) {
    SoundManager& all = Service<SoundManager>();
    all.oneShotSource->volume = volume;
    for (const Ref<AudioSource>& each : all.effectSources) each->volume = volume;
    Preferences::Set(soundVolumeKey, volume);
}

static float MusicVolume() { return Preferences::GetFloat(musicVolumeKey, SoundManager::usualMusicVolume); }

bool SoundManager::IsOn() { return MusicVolume() > 0 && Preferences::GetFloat(soundVolumeKey, 1) > 0; }

void SoundManager::SilenceMusic(bool on) {
    AudioSource& musicSource = *Service<SoundManager>().musicSource;
    musicSource.volume = on ? 0 : MusicVolume();
    musicSource.Update();  // at once, since the game stands still while an ad is shown
}
