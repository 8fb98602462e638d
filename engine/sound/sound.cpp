#include "engine/sound/sound.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <fmt/format.h>
#include <sndfile.hh>

#include <filesystem>

Sound::Sound(bool silent) {
    if (silent) return;
    device = alcOpenDevice(nullptr);
    if (!device) {
        Log("there is no sound device, so the game is silent");
        return;
    }
    context = alcCreateContext(static_cast<ALCdevice*>(device), nullptr);
    alcMakeContextCurrent(static_cast<ALCcontext*>(context));
}

Sound::~Sound() {
    if (!device) return;
    for (const auto& [name, clip] : clips) alDeleteBuffers(1, &clip.buffer);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(static_cast<ALCcontext*>(context));
    alcCloseDevice(static_cast<ALCdevice*>(device));
}

const Sound::Clip& Sound::Load(const std::string& name) {
    const auto [place, isNew] = clips.try_emplace(name);
    Clip& clip = place->second;
    if (!isNew || name.empty()) return clip;
    SndfileHandle file(Service<Assets>().Path("sounds/" + name + ".ogg"));
    if (file.error() != SF_ERR_NO_ERROR || file.channels() > 2 || file.frames() == 0) {
        Log(fmt::format("sounds/{}.ogg: {}", name, file.error() ? file.strError() : "nothing to play"));
        return clip;
    }
    clip.length = static_cast<float>(file.frames()) / static_cast<float>(file.samplerate());
    if (!device) return clip;
    std::vector<short> samples(file.frames() * file.channels());
    const auto size = static_cast<ALsizei>(file.read(samples.data(), samples.size()) * sizeof(short));
    alGenBuffers(1, &clip.buffer);
    alBufferData(clip.buffer, file.channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(), size,
                 file.samplerate());
    return clip;
}

float Sound::Length(const std::string& clip) { return Service<Sound>().Load(clip).length; }

void Sound::SetPaused(bool paused) {
    if (!device) return;
    const char* call = paused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    auto* device = static_cast<ALCdevice*>(this->device);
    if (auto* function = reinterpret_cast<LPALCDEVICEPAUSESOFT>(alcGetProcAddress(device, call))) function(device);
}

void AudioSource::Begin(const std::string& name, bool oneShot, float share) {
    const Sound::Clip& clip = Service<Sound>().Load(name);
    if (clip.length == 0) return;
    Service<Sound>().onPlay.Send(name);
    Voice& voice = voices.emplace_back(oneShot, share, clip.length, 0u);
    if (clip.buffer) alGenSources(1, &voice.id);
    if (!voice.id) return;  // the device has no more of them
    alSourcei(voice.id, AL_BUFFER, static_cast<ALint>(clip.buffer));
    PassOn(voice);
    alSourcePlay(voice.id);
}

void AudioSource::PassOn(const Voice& voice) const {
    if (!voice.id) return;
    alSourcei(voice.id, AL_LOOPING, loop && !voice.oneShot);
    alSourcef(voice.id, AL_GAIN, volume * voice.volume);
    alSourcef(voice.id, AL_PITCH, pitch);
}

void AudioSource::End(bool (*which)(const Voice& voice)) {
    std::erase_if(voices, [&](const Voice& each) {
        if (!which(each)) return false;
        if (each.id) alDeleteSources(1, &each.id);
        return true;
    });
}

void AudioSource::Play() {
    End([](const Voice& voice) { return !voice.oneShot; });
    Begin(clip, false, 1);
}

void AudioSource::PlayOneShot(const std::string& name, float share) { Begin(name, true, share); }

void AudioSource::Stop() {
    End([](const Voice&) { return true; });
}

bool AudioSource::IsPlaying() const { return !voices.empty(); }

void AudioSource::Update() {
    for (Voice& each : voices) {
        if (each.oneShot || !loop) each.left -= Service<Clock>().unscaledDelta * pitch;
        PassOn(each);
    }
    End([](const Voice& voice) { return voice.left <= 0; });
}

void AudioSource::OnDisable() { Stop(); }
