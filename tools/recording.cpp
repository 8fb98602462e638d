#include "tools/recording.h"

#include <sndfile.hh>

#include <algorithm>
#include <cmath>
#include <numbers>

constexpr int rate = 32000;

static float Tremble(float times, float time) {
    return times == 0 ? 1 : 0.5f - 0.5f * std::cos(2 * std::numbers::pi_v<float> * times * time);
}

Recording::Recording(float loopSeconds)
    : samples(static_cast<std::size_t>(std::lround(loopSeconds * rate))),
      loops(loopSeconds > 0) {}

float Recording::Noise() {
    noise = noise * 1664525 + 1013904223;
    return static_cast<float>(static_cast<std::int32_t>(noise)) / 2147483648.0f;
}

void Recording::Play(float start, float decay, float attack, float volume,
                     const std::function<float(float time)>& wave) {
    const auto first = static_cast<std::size_t>(start * rate);
    const auto count = static_cast<std::size_t>((attack + decay * 5) * rate);
    if (!loops) samples.resize(std::max(samples.size(), first + count));
    for (std::size_t i = 0; i < count; ++i) {
        const float time = static_cast<float>(i) / rate;
        const float fade = std::min(1.0f, 5 - (time - attack) / decay);  // to nothing at the end
        const float shape = time < attack ? time / attack : std::exp((attack - time) / decay) * fade;
        samples[(first + i) % samples.size()] += volume * shape * wave(time);
    }
}

void Recording::Add(const Tone& tone) {
    for (const Partial& each : tone.body) {
        double phase = 0;
        const float decay = tone.decay * each.decay;
        Play(tone.start, decay, tone.attack, tone.volume * each.volume, [&, decay](float time) {
            phase += tone.pitch * each.ratio * std::pow(tone.slide, std::min(1.0f, time / tone.decay)) / rate;
            return Tremble(tone.tremble, time) * static_cast<float>(std::sin(2 * std::numbers::pi * phase));
        });
    }
}

void Recording::Add(const Air& air) {
    float low = 0, band = 0;
    Play(air.start, air.decay, air.attack, air.volume, [&](float time) {
        const float pitch = air.pitch * std::pow(air.slide, std::min(1.0f, time / air.decay));
        const float step = 2 * std::sin(std::numbers::pi_v<float> * std::min(pitch, rate / 6.5f) / rate);
        low += step * band;
        band += step * (Noise() - low - air.width * band);
        return Tremble(air.tremble, time) * band * std::sqrt(10000 / pitch);  // as loud as a tone
    });
}

void Recording::AddRoom(float share) {
    if (!loops) samples.resize(samples.size() + rate / 4);
    const std::vector<float> dry = samples;
    constexpr std::pair<float, float> echoes[] = {{0.0297f, 0.72f}, {0.0371f, 0.70f}, {0.0411f, 0.68f}};
    for (const auto& [seconds, echo] : echoes) {
        std::vector<float> line(static_cast<std::size_t>(seconds * rate));
        float damped = 0;
        const std::size_t start = loops ? 0 : dry.size();  // a loop hears its own end
        for (std::size_t i = start; i < 2 * dry.size(); ++i) {
            float& old = line[i % line.size()];
            if (i >= dry.size()) samples[i - dry.size()] += share * old;
            damped += 0.35f * (old - damped);
            old = dry[i % dry.size()] + echo * damped;
        }
    }
}

static float Loudest(const std::vector<float>& samples, std::size_t span) {
    float loudest = 0;
    for (std::size_t start = 0; start < samples.size(); start += span / 2) {
        float power = 0;
        for (std::size_t i = start; i < std::min(start + span, samples.size()); ++i) power += samples[i] * samples[i];
        loudest = std::max(loudest, std::sqrt(power / span));
    }
    return loudest;
}

void Recording::Amplify(float factor, float top) {
    for (float& each : samples) each = top * std::tanh(each * factor / top);
}

void Recording::SetLoudness(float decibels) {
    std::vector<float> heard = samples;
    for (const float pitch : {108.0f, 400.0f}) {
        const float share = 1 / (1 + 2 * std::numbers::pi_v<float> * pitch / rate);
        float last = 0, high = 0;
        for (float& each : heard) {
            high = share * (high + each - last);
            last = each;
            each = high;
        }
    }
    // What comes in crowds has to stay below full scale together.
    const float top = decibels > -18 ? 0.45f : decibels > -22 ? 0.28f : 0.2f;
    Amplify(std::pow(10.0f, decibels / 20) / (1.08f * Loudest(heard, rate / 10)), top);
}

void Recording::CutSilence() {
    while (std::abs(samples.back()) < 0.002f) samples.pop_back();
    const std::size_t fade = std::min<std::size_t>(samples.size(), rate / 50);
    for (std::size_t i = 0; i < fade; ++i) samples[samples.size() - 1 - i] *= static_cast<float>(i) / fade;
}

void Recording::Save(const std::string& name) const {
    const std::string path = "assets/sounds/" + name + ".ogg";
    SndfileHandle file(path, SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, 1, rate);
    double quality = 0.4;
    file.command(SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    for (std::size_t at = 0; at < samples.size(); at += rate)  // the encoder cannot take a long piece at once
        file.write(samples.data() + at, std::min<std::size_t>(rate, samples.size() - at));
}
