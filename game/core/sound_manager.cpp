#include "game/core/sound_manager.h"
#include "engine/motion/tweens.h"
#include "engine/picture/picture.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "engine/system/preferences.h"
#include "game/core/names.h"
#include "game/services/ads/remote_config.h"

#include <algorithm>
#include <cmath>

static constexpr auto musicVolumeKey = "music_volume";
static constexpr auto soundVolumeKey = "sound_volume";
static constexpr int mostOfOneKind = 4;
static constexpr float leastPause = 0.05f;  // seconds between the beginnings of two of a kind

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

static int RankOf(const std::string& name) {
    const auto isName = [&](const char* each) { return name == each; };
    return std::ranges::any_of(Sounds::vital, isName) ? 3 : std::ranges::any_of(Sounds::trifles, isName) ? 1 : 2;
}

// An idle source, or that of the least important sound, just before its end. A loop stays, since somebody holds it.
Ref<AudioSource> SoundManager::FindPlace(const std::string& name) const {
    const auto worth = [](const Ref<AudioSource>& each) {
        const int rank = !each->IsPlaying() ? 0 : each->loop ? 4 : RankOf(each->clip);
        return std::pair(rank, each->TimeLeft());
    };
    const Ref<AudioSource>& least = *std::ranges::min_element(effectSources, {}, worth);
    return worth(least).first < RankOf(name) ? least : nullptr;
}

static Ref<AudioSource> Start(Ref<AudioSource> source, const std::string& name, bool loop, float pitch = 1,
                              float side = 0) {
    if (!source) return nullptr;
    Tweens::Kill(source);  // the end of a loop that was stopped before its time
    source->SetEnabled(true);
    source->clip = name;
    source->loop = loop;
    source->pitch = pitch;
    source->side = side;
    source->Play();
    return source;
}

// Knocks that come again and again are never quite alike, whatever sounds between them. Tunes keep to that of the music.
float SoundManager::NextPitch(const std::string& name) {
    constexpr float shortestTune = 1;  // seconds
    if (Sound::Length(name) >= shortestTune) return 1;
    return 0.97f + 0.06f * std::fmod(0.618f * static_cast<float>(played++), 1.0f);
}

Ref<AudioSource> SoundManager::PlaySound(const std::string& name, float side) {
    SoundManager& all = Service<SoundManager>();
    int sameKind = 0;
    for (const Ref<AudioSource>& each : all.effectSources) {
        if (!each->IsPlaying() || each->clip != name) continue;
        const bool hasJustBegun = !each->loop && Sound::Length(name) - each->TimeLeft() < leastPause;
        if (hasJustBegun || ++sameKind == mostOfOneKind) return nullptr;
    }
    return Start(all.FindPlace(name), name, false, all.NextPitch(name), side);
}

Ref<AudioSource> SoundManager::PlaySoundAt(const std::string& name, Vec3 place) {
    constexpr float farthest = 0.4f;  // a third as loud for the other ear
    const Ref<Camera> camera = Scene::Find<Camera>();
    const float fromMiddle = camera ? 2 * camera->ToScreen(place).x / Camera::canvasSize.x - 1 : 0;
    return PlaySound(name, std::clamp(fromMiddle, -1.0f, 1.0f) * farthest);
}

Ref<AudioSource> SoundManager::PlayLoop(const std::string& name) {
    return Start(Service<SoundManager>().FindPlace(name), name, true);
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

float SoundManager::TimeLeft(const std::string& name) {
    float left = 0;
    for (const Ref<AudioSource>& each : Service<SoundManager>().effectSources)
        if (each->clip == name) left = std::max(left, each->TimeLeft());
    return left;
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
