#include "engine/sound/sound.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <fmt/format.h>
#include <sndfile.hh>

#include <algorithm>
#include <cmath>

static constexpr float longest = 10;  // seconds of a clip that is kept in memory

static std::string PathOf(const std::string& clip) {
    return clip.starts_with("music/") ? "build/" + clip + ".ogg" : Service<Assets>().Path("sounds/" + clip + ".ogg");
}

static void Fill(unsigned buffer, const SndfileHandle& file, const std::vector<short>& samples) {
    alBufferData(buffer, file.channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                 static_cast<ALsizei>(samples.size() * sizeof(short)), file.samplerate());
}

// Reads a long clip while it plays, since the game would stand still until it has read it whole.
class AudioSource::Stream {
public:
    explicit Stream(const std::string& clip) : file(PathOf(clip)), free(4) {
        alGenBuffers(static_cast<ALsizei>(free.size()), free.data());
    }
    ~Stream() { alDeleteBuffers(static_cast<ALsizei>(free.size()), free.data()); }  // only after Empty

    void Feed(unsigned voice, bool loop) {
        TakeBack(voice);
        while (!free.empty() && Read(loop)) {
            Fill(free.back(), file, samples);
            alSourceQueueBuffers(voice, 1, &free.back());
            free.pop_back();
        }
        ALint state = 0;
        alGetSourcei(voice, AL_SOURCE_STATE, &state);
        if (state != AL_PLAYING) alSourcePlay(voice);  // at the start, and after a moment in which the game stood still
    }
    void Empty(unsigned voice) {
        alSourceStop(voice);
        TakeBack(voice);
    }

private:
    void TakeBack(unsigned voice) {  // what has been played
        ALint count = 0;
        alGetSourcei(voice, AL_BUFFERS_PROCESSED, &count);
        free.resize(free.size() + count);
        alSourceUnqueueBuffers(voice, count, free.data() + free.size() - count);
    }
    bool Read(bool loop) {  // the next half second
        samples.resize(file.samplerate() / 2 * file.channels());
        std::size_t count = file.read(samples.data(), samples.size());
        if (count < samples.size() && loop) {
            file.seek(0, SEEK_SET);
            count += file.read(samples.data() + count, samples.size() - count);
        }
        samples.resize(count);
        return count > 0;
    }

    SndfileHandle file;
    std::vector<unsigned> free;  // buffers
    std::vector<short> samples;
};

Sound::Sound(bool silent) {
    if (silent) return;
    Open();
    if (device) nextLook = 0;
    else Log("there is no sound device, so the game is silent");
}

Sound::~Sound() { Close(); }

void Sound::Open() {
    device = alcOpenDevice(nullptr);
    if (!device) return;
    constexpr ALCint attributes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};  // a crowd of sounds never clips
    context = alcCreateContext(static_cast<ALCdevice*>(device), attributes);
    alcMakeContextCurrent(static_cast<ALCcontext*>(context));
}

void Sound::Close() {
    if (!device) return;
    for (const auto& [name, clip] : clips) alDeleteBuffers(1, &clip.buffer);
    clips.clear();
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(static_cast<ALCcontext*>(context));
    alcCloseDevice(static_cast<ALCdevice*>(std::exchange(device, nullptr)));
}

void Sound::Update() {
    constexpr double interval = 2;
    const double now = Service<Clock>().sinceBoot;
    if (!nextLook || now < *nextLook) return;
    nextLook = now + interval;
    ALCint isThere = ALC_FALSE;
    if (device) alcGetIntegerv(static_cast<ALCdevice*>(device), ALC_CONNECTED, 1, &isThere);
    if (isThere) return;
    onLoss.Send();
    Close();
    Open();
}

const Sound::Clip& Sound::Load(const std::string& name) {
    const auto [place, isNew] = clips.try_emplace(name);
    Clip& clip = place->second;
    if (!isNew || name.empty()) return clip;
    SndfileHandle file(PathOf(name));
    if (file.error() != SF_ERR_NO_ERROR || file.channels() > 2 || file.frames() == 0) {
        Log(fmt::format("{}: {}", PathOf(name), file.error() ? file.strError() : "nothing to play"));
        return clip;
    }
    clip.length = static_cast<float>(file.frames()) / static_cast<float>(file.samplerate());
    if (!device || clip.length > longest) return clip;
    std::vector<short> samples(file.frames() * file.channels());
    samples.resize(file.read(samples.data(), samples.size()));
    alGenBuffers(1, &clip.buffer);
    Fill(clip.buffer, file, samples);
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
    Connect(voices.emplace_back(oneShot, share, clip.length), name);
}

void AudioSource::Connect(Voice& voice, const std::string& name) const {
    if (!Service<Sound>().device) return;
    const Sound::Clip& clip = Service<Sound>().Load(name);
    alGenSources(1, &voice.id);
    if (!voice.id) return;  // the device has no more of them
    alSourcei(voice.id, AL_SOURCE_RELATIVE, AL_TRUE);
    if (clip.buffer) alSourcei(voice.id, AL_BUFFER, static_cast<ALint>(clip.buffer));
    else voice.stream = std::make_shared<Stream>(name);
    PassOn(voice);
    if (clip.buffer) alSourcePlay(voice.id);
}

void AudioSource::Disconnect(Voice& voice) {
    if (voice.stream) voice.stream->Empty(voice.id);
    if (voice.id) alDeleteSources(1, &voice.id);
    voice.stream = nullptr;
    voice.id = 0;
}

void AudioSource::PassOn(const Voice& voice) const {
    if (!voice.id) return;
    const bool repeats = loop && !voice.oneShot;
    alSourcei(voice.id, AL_LOOPING, repeats && !voice.stream);
    alSourcef(voice.id, AL_GAIN, volume * voice.volume);
    alSourcef(voice.id, AL_PITCH, pitch);
    alSource3f(voice.id, AL_POSITION, side, 0, -std::sqrt(1 - side * side));
    if (voice.stream) voice.stream->Feed(voice.id, repeats);
}

void AudioSource::End(bool (*which)(const Voice& voice)) {
    for (Voice& each : voices)
        if (which(each)) Disconnect(each);
    std::erase_if(voices, which);
}

void AudioSource::Play() {
    End([](const Voice& voice) { return !voice.oneShot; });
    Begin(clip, false, 1);
}

void AudioSource::FadeTo(const std::string& name, float seconds) {
    const std::size_t old = voices.size();
    for (Voice& each : voices) each.growth = -1 / seconds;
    clip = name;
    Begin(name, false, 0);
    if (old == 0) seconds = 0.05f;  // a loop begins within its last tone: out of silence, that would click
    if (voices.size() > old) voices.back().growth = 1 / seconds;
}

void AudioSource::PlayOneShot(const std::string& name, float share) { Begin(name, true, share); }

void AudioSource::Stop() {
    End([](const Voice&) { return true; });
}

bool AudioSource::IsPlaying() const { return !voices.empty(); }

float AudioSource::TimeLeft() const { return voices.empty() ? 0 : voices.back().left; }

void AudioSource::Awake() {
    Service<Sound>().onLoss.Add(this, [this] {
        for (Voice& each : voices) Disconnect(each);
    });
}

void AudioSource::Update() {
    const float seconds = Service<Clock>().unscaledDelta;
    for (Voice& each : voices) {
        if (each.oneShot || !loop) each.left -= seconds * pitch;
        if (each.growth != 0) each.volume = std::clamp(each.volume + each.growth * seconds, 0.0f, 1.0f);
        if (!each.id && loop && !each.oneShot && each.growth >= 0) Connect(each, clip);  // the device was lost
        PassOn(each);
    }
    End([](const Voice& voice) { return voice.left <= 0 || (voice.growth < 0 && voice.volume == 0); });
}

void AudioSource::OnDisable() { Stop(); }
