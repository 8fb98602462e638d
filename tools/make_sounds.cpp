#include <sndfile.hh>

#include <cmath>
#include <cstdint>
#include <functional>
#include <iterator>
#include <numbers>
#include <set>
#include <sstream>
#include <string>
#include <vector>

// Writes every sound of the game: wood, thumb pianos and a little air, soft like the look. After a change here:
//     cmake --build --preset debug --target make_sounds && build/debug/make_sounds coin gem
// With no name it writes them all.

constexpr int rate = 32000;

using Samples = std::vector<float>;

static std::uint32_t noise;
static float Noise() {  // -1 to 1
    noise = noise * 1664525 + 1013904223;
    return static_cast<float>(static_cast<std::int32_t>(noise)) / 2147483648.0f;
}

// What sounds at one moment of a recording; all times in seconds.
struct Partial {
    float ratio, volume, decay;  // to the tone's pitch, volume and decay
};
struct Tone {
    float start, pitch, volume, decay;
    const std::vector<Partial>& body;
    float slide = 1;  // the pitch at its end, as a share of that at its start
    float attack = 0.002f;
};
struct Air {  // noise around one pitch
    float start, pitch, volume, decay;
    float slide = 1, attack = 0.002f, width = 0.7f;
};

static const std::vector<Partial> sine{{1, 1, 1}};
static const std::vector<Partial> bass{{1, 1, 1}, {2, 0.25f, 0.6f}, {3, 0.08f, 0.4f}};
static const std::vector<Partial> marimba{{1, 1, 1}, {3.93f, 0.22f, 0.35f}, {9.2f, 0.05f, 0.12f}};
static const std::vector<Partial> kalimba{{1, 1, 1}, {2.0f, 0.12f, 0.7f}, {5.4f, 0.16f, 0.2f}, {8.9f, 0.04f, 0.1f}};
static const std::vector<Partial> glass{{1, 1, 1}, {2.76f, 0.4f, 0.6f}, {5.4f, 0.15f, 0.35f}};
static const std::vector<Partial> wood{{1, 1, 1}, {2.57f, 0.5f, 0.6f}, {4.95f, 0.2f, 0.4f}};
static const std::vector<Partial> horn{{1, 1, 1}, {2, 0.5f, 0.9f}, {3, 0.3f, 0.8f}, {4, 0.12f, 0.6f}, {5, 0.06f, 0.5f}};

class Recording {
public:
    // A loop has a fixed length, and what sounds beyond its end goes on at its start. Others last as long as they sound.
    explicit Recording(float loopSeconds = 0)
        : samples(static_cast<std::size_t>(std::lround(loopSeconds * rate))),
          loops(loopSeconds > 0) {}

    void Add(const Tone& tone) {
        for (const Partial& each : tone.body) {
            double phase = 0;
            const float decay = tone.decay * each.decay;
            Play(tone.start, decay, tone.attack, tone.volume * each.volume, [&, decay](float time) {
                phase += tone.pitch * each.ratio * std::pow(tone.slide, std::min(1.0f, time / tone.decay)) / rate;
                return static_cast<float>(std::sin(2 * std::numbers::pi * phase));
            });
        }
    }
    void Add(const Air& air) {
        float low = 0, band = 0;
        Play(air.start, air.decay, air.attack, air.volume, [&](float time) {
            const float pitch = air.pitch * std::pow(air.slide, std::min(1.0f, time / air.decay));
            const float step = 2 * std::sin(std::numbers::pi_v<float> * std::min(pitch, rate / 6.5f) / rate);
            low += step * band;
            band += step * (Noise() - low - air.width * band);
            return band * std::sqrt(10000 / pitch);  // as loud as a tone
        });
    }

    // A small room around it.
    void AddRoom(float share) {
        if (!loops) samples.resize(samples.size() + rate / 4);
        const Samples dry = samples;
        constexpr std::pair<float, float> echoes[] = {{0.0297f, 0.72f}, {0.0371f, 0.70f}, {0.0411f, 0.68f}};
        for (const auto& [seconds, echo] : echoes) {
            Samples line(static_cast<std::size_t>(seconds * rate));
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

    // The loudest 50 ms get this level, where 1 is as loud as can be.
    void SetLevel(float level) {
        constexpr std::size_t span = rate / 20;
        float loudest = 0;
        for (std::size_t start = 0; start < samples.size(); start += span / 2) {
            float power = 0;
            for (std::size_t i = start; i < std::min(start + span, samples.size()); ++i)
                power += samples[i] * samples[i];
            loudest = std::max(loudest, std::sqrt(power / span));
        }
        for (float& each : samples) each = std::tanh(each * level / loudest);
    }

    void CutSilence() {
        while (std::abs(samples.back()) < 0.002f) samples.pop_back();
        const std::size_t fade = std::min<std::size_t>(samples.size(), rate / 50);
        for (std::size_t i = 0; i < fade; ++i) samples[samples.size() - 1 - i] *= static_cast<float>(i) / fade;
    }

    void Save(const std::string& name) const {
        const std::string path = "assets/sounds/" + name + ".ogg";
        SndfileHandle file(path, SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, 1, rate);
        double quality = 0.4;
        file.command(SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
        for (std::size_t at = 0; at < samples.size(); at += rate)  // the encoder cannot take a long piece at once
            file.write(samples.data() + at, std::min<std::size_t>(rate, samples.size() - at));
    }

private:
    void Play(float start, float decay, float attack, float volume, const std::function<float(float time)>& wave) {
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

    Samples samples;
    bool loops;
};

static float Pitch(const std::string& note) {  // "A4", "Bb3", "F#5"
    static const std::string steps = "C D EF G A B";
    const int sharp = note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
    const int octave = note.back() - '0';
    const int semitones = static_cast<int>(steps.find(note[0])) + sharp + 12 * (octave - 4) - 9;
    return 440 * std::pow(2.0f, static_cast<float>(semitones) / 12);
}

struct Effect {
    const char* name;
    float level;  // of its loudest moment
    std::vector<Tone> tones;
    std::vector<Air> airs = {};
    float loop = 0;  // seconds, of one that repeats
};

static const std::vector<Effect> effects = {
    // Shots come by the hundred: short, soft, low.
    {"shoot", 0.09f, {{0, 520, 1, 0.03f, wood, 0.55f}}, {{0, 1500, 0.25f, 0.035f, 0.4f}}},
    {"shoot_heavy", 0.12f, {{0, 260, 1, 0.06f, wood, 0.5f}}, {{0, 800, 0.3f, 0.06f, 0.4f}}},
    {"shoot_magic", 0.08f, {{0, 880, 1, 0.07f, glass, 1.3f}}, {{0, 3000, 0.12f, 0.05f, 0.6f}}},
    {"shoot_enemy", 0.07f, {{0, 330, 1, 0.04f, wood, 0.7f}}, {{0, 1000, 0.15f, 0.04f, 0.6f}}},

    {"hit", 0.12f, {{0, 310, 1, 0.03f, wood, 0.7f}}, {{0, 1100, 0.4f, 0.015f}}},
    {"hit_Wood", 0.12f, {{0, 280, 1, 0.035f, wood, 0.7f}}, {{0, 1000, 0.35f, 0.015f}}},
    {"hit_Cloth", 0.11f, {{0, 170, 1, 0.04f, bass, 0.6f}}, {{0, 600, 0.5f, 0.03f, 0.5f}}},
    {"hit_Shell", 0.11f, {{0, 430, 1, 0.03f, wood, 0.8f}, {0.02f, 520, 0.4f, 0.02f, wood}}, {{0, 1800, 0.2f, 0.01f}}},
    {"hit_Metal", 0.09f, {{0, 620, 0.7f, 0.05f, glass, 0.97f}, {0, 240, 0.8f, 0.03f, wood, 0.7f}}},
    {"hit_Blade", 0.09f, {{0, 900, 0.6f, 0.04f, glass, 0.95f}}, {{0, 2800, 0.35f, 0.025f, 0.5f}}},
    {"hit_critical",
     0.18f,
     {{0, 220, 1, 0.06f, wood, 0.6f}, {0.01f, 1320, 0.3f, 0.06f, glass}},
     {{0, 1600, 0.5f, 0.03f}}},
    {"wall_hit", 0.07f, {{0, 700, 1, 0.018f, wood, 0.9f}}, {{0, 2000, 0.2f, 0.008f}}},
    {"hero_hurt",
     0.2f,
     {{0, 240, 1, 0.08f, wood, 0.6f}, {0.03f, 180, 0.7f, 0.08f, bass, 0.7f}},
     {{0, 700, 0.35f, 0.03f}}},
    {"shield_up",
     0.1f,
     {{0, 294, 0.8f, 0.12f, glass, 1.2f, 0.03f}, {0.08f, 587, 1, 0.14f, glass}},
     {{0, 900, 0.12f, 0.1f, 2.5f, 0.08f}}},
    {"shield_break",
     0.14f,
     {{0, 740, 1, 0.07f, glass, 0.8f}, {0.03f, 1109, 0.7f, 0.07f, glass, 0.8f}, {0, 200, 0.8f, 0.05f, wood}},
     {{0, 2500, 0.3f, 0.05f}}},
    {"revive",
     0.16f,
     {{0, 262, 0.8f, 0.25f, marimba}, {0.1f, 392, 0.8f, 0.25f, marimba}, {0.2f, 784, 1, 0.35f, kalimba}},
     {{0, 500, 0.12f, 0.2f, 3, 0.15f}}},
    {"hero_death",
     0.2f,
     {{0, 392, 1, 0.25f, marimba},
      {0.22f, 330, 1, 0.25f, marimba},
      {0.44f, 262, 1, 0.3f, marimba},
      {0.7f, 131, 1.2f, 0.35f, bass, 0.8f}}},
    {"steps",  // two to each round of the walk clip
     0.02f,
     {{0, 170, 1, 0.015f, wood, 0.6f}, {0.28f, 150, 0.8f, 0.015f, wood, 0.6f}},
     {{0, 900, 0.5f, 0.012f}, {0.28f, 800, 0.5f, 0.012f}},
     0.56f},
    {"monster_death",
     0.13f,
     {{0, 380, 1, 0.05f, wood, 0.45f}, {0.07f, 250, 0.7f, 0.05f, wood, 0.5f}},
     {{0.02f, 900, 0.25f, 0.08f, 0.4f}}},
    {"boss_death",
     0.28f,
     {{0, 110, 1.2f, 0.3f, bass, 0.5f},
      {0.15f, 300, 0.8f, 0.08f, wood, 0.5f},
      {0.32f, 240, 0.8f, 0.08f, wood, 0.5f},
      {0.55f, 180, 0.9f, 0.12f, wood, 0.5f}},
     {{0, 500, 0.5f, 0.3f, 0.3f}}},

    {"coin", 0.09f, {{0, 1319, 0.7f, 0.04f, kalimba}, {0.06f, 1760, 1, 0.09f, kalimba}}},
    {"gem", 0.09f, {{0, 1175, 0.8f, 0.1f, glass}, {0.06f, 1480, 0.8f, 0.1f, glass}, {0.12f, 1760, 1, 0.14f, glass}}},
    {"heart", 0.13f, {{0, 349, 1, 0.14f, marimba}, {0.1f, 523, 1, 0.18f, marimba}}},
    {"item", 0.12f, {{0, 587, 1, 0.1f, kalimba}, {0.08f, 880, 1, 0.14f, kalimba}}},
    {"level_up",
     0.16f,
     {{0, 523, 0.8f, 0.2f, kalimba},
      {0.09f, 659, 0.8f, 0.2f, kalimba},
      {0.18f, 784, 0.9f, 0.2f, kalimba},
      {0.27f, 1047, 1, 0.3f, kalimba},
      {0.27f, 262, 0.8f, 0.3f, marimba}}},
    {"reward",
     0.17f,
     {{0, 392, 0.8f, 0.2f, marimba},
      {0.12f, 523, 0.8f, 0.2f, marimba},
      {0.24f, 659, 0.9f, 0.25f, marimba},
      {0.42f, 784, 1, 0.35f, marimba},
      {0.42f, 1047, 0.6f, 0.35f, kalimba},
      {0.42f, 196, 0.9f, 0.3f, bass}}},
    {"chest",
     0.15f,
     {{0, 180, 1, 0.05f, wood},
      {0.09f, 230, 0.7f, 0.05f, wood},
      {0.22f, 784, 0.6f, 0.14f, kalimba},
      {0.3f, 1175, 0.7f, 0.16f, kalimba}},
     {{0, 400, 0.2f, 0.06f, 1.8f, 0.03f}}},
    {"exit_opens",
     0.15f,
     {{0, 262, 0.9f, 0.22f, marimba}, {0.13f, 392, 0.9f, 0.22f, marimba}, {0.26f, 587, 1, 0.28f, marimba}},
     {{0, 300, 0.25f, 0.18f, 2.5f, 0.12f}}},

    {"charge", 0.13f, {{0, 130, 1, 0.35f, bass, 2.2f, 0.35f}}, {{0, 500, 0.15f, 0.3f, 3, 0.35f}}},
    {"explosion",
     0.3f,
     {{0, 95, 1.2f, 0.16f, bass, 0.4f}},
     {{0, 900, 0.5f, 0.12f, 0.2f}, {0.02f, 250, 0.6f, 0.2f, 0.4f}}},
    {"boss_warning",
     0.2f,
     {{0, 147, 1, 0.3f, horn, 1, 0.08f},
      {0.6f, 147, 1, 0.3f, horn, 1, 0.08f},
      {1.2f, 110, 1.1f, 0.16f, horn, 1, 0.08f}}},

    {"click", 0.09f, {{0, 620, 1, 0.016f, wood, 0.9f}}},
    {"open",
     0.08f,
     {{0, 392, 1, 0.05f, marimba}, {0.05f, 587, 0.9f, 0.06f, marimba}},
     {{0, 600, 0.12f, 0.05f, 2, 0.04f}}},
    {"close", 0.08f, {{0, 523, 1, 0.05f, marimba}, {0.05f, 349, 0.9f, 0.05f, marimba}}},
    {"error", 0.12f, {{0, 220, 1, 0.06f, marimba}, {0.1f, 208, 1, 0.08f, marimba}}},
    {"equip", 0.12f, {{0, 440, 1, 0.03f, wood}, {0.07f, 880, 0.6f, 0.09f, glass}}},
    {"merge",
     0.15f,
     {{0, 440, 0.5f, 0.25f, glass, 2, 0.2f}, {0.4f, 880, 1, 0.2f, kalimba}, {0.4f, 1319, 0.7f, 0.2f, kalimba}},
     {{0, 800, 0.15f, 0.2f, 4, 0.25f}}},
    {"tick", 0.05f, {{0, 1200, 1, 0.008f, wood}}},
};

// Eight notes a bar, or dots. The chord's notes go from low to high.
struct Bar {
    const char* chord;
    const char* melody;
};
struct Song {
    const char* name;
    float beat;  // seconds
    float drum;  // volume
    std::vector<Bar> bars;
};

static const std::vector<Song> songs = {
    {"music_home",
     0.75f,
     0,
     {
         {"F2 C4 E4 G4", "A4 . C5 . . D5 C5 ."},
         {"D2 A3 C4 F4", "A4 . . F4 . G4 A4 ."},
         {"Bb2 F3 A3 D4", "D5 . C5 . . A4 . G4"},
         {"C2 G3 Bb3 D4", "G4 . . . D4 . E4 ."},
         {"F2 C4 E4 G4", "A4 . C5 . . D5 C5 F5"},
         {"D2 A3 C4 F4", "E5 . D5 . C5 . A4 ."},
         {"G2 D4 F4 Bb4", "Bb4 . D5 . . C5 Bb4 ."},
         {"C2 G3 Bb3 E4", "C5 . . . . . . ."},
         {"Bb2 F3 A3 D4", "F5 . . D5 . C5 D5 ."},
         {"A2 E3 G3 C4", "E5 . . C5 . A4 C5 ."},
         {"G2 D4 F4 Bb4", "D5 . . Bb4 . A4 Bb4 ."},
         {"C2 G3 Bb3 E4", "C5 . . A4 . G4 . ."},
         {"Bb2 F3 A3 D4", "F5 . . D5 . C5 D5 ."},
         {"A2 E3 G3 C4", "E5 . . G5 . . E5 ."},
         {"G2 D4 F4 Bb4", "D5 . C5 . Bb4 . A4 ."},
         {"C2 G3 Bb3 E4", "G4 . . . E4 . G4 ."},
     }},
    {"music_battle",
     0.52f,
     0.5f,
     {
         {"D2 A3 D4 F4", "D5 . . A4 . . C5 ."},
         {"D2 A3 D4 F4", "A4 . G4 . F4 . . ."},
         {"Bb2 F3 Bb3 D4", "D5 . . F5 . . D5 ."},
         {"C2 G3 C4 E4", "C5 . . . G4 . A4 ."},
         {"D2 A3 D4 F4", "D5 . . A4 . . C5 ."},
         {"D2 A3 D4 F4", "D5 . E5 . F5 . . ."},
         {"G2 D3 G3 Bb3", "G5 . F5 . D5 . Bb4 ."},
         {"A2 E3 A3 C#4", "A4 . . . . . E4 ."},
         {"F2 C4 F4 A4", "A4 . C5 . F5 . . C5"},
         {"C2 G3 C4 E4", "E5 . . C5 . . G4 ."},
         {"G2 D3 G3 Bb3", "Bb4 . D5 . G5 . . D5"},
         {"D2 A3 D4 F4", "F5 . . D5 . . A4 ."},
         {"Bb2 F3 Bb3 D4", "D5 . . F5 . E5 D5 ."},
         {"C2 G3 C4 E4", "E5 . . G5 . F5 E5 ."},
         {"A2 E3 A3 C#4", "E5 . C#5 . A4 . G4 ."},
         {"A2 E3 A3 C#4", "A4 . . . . . . ."},
     }},
};

static std::vector<std::string> Words(const char* text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

static Recording Play(const Song& song) {
    const float eighth = song.beat / 2;
    Recording loop(eighth * 8 * static_cast<float>(song.bars.size()));
    float start = 0;
    for (const Bar& bar : song.bars) {
        const std::vector<std::string> chord = Words(bar.chord), melody = Words(bar.melody);
        for (std::size_t i = 0; i < 8; ++i, start += eighth) {
            const float late = 0.004f + 0.004f * Noise(), strength = 1 + 0.12f * Noise();  // a human plays
            if (melody[i] != ".") loop.Add({start + late, Pitch(melody[i]), 0.5f * strength, 0.5f, kalimba});
            const std::size_t harmony[] = {1, 2, 3, 2, 1, 2, 3, 2};
            loop.Add({start + late, Pitch(chord[harmony[i]]), 0.16f * strength, 0.22f, marimba});
            if (i % 4 == 0) loop.Add({start, Pitch(chord[0]), i == 0 ? 0.6f : 0.35f, 0.55f, bass, 1, 0.012f});
            if (i % 4 == 0) loop.Add({start, 110, song.drum, 0.07f, sine, 0.5f});
            if (i % 2 == 1) loop.Add(Air{start + late, 4500, 0.12f * song.drum * strength, 0.02f});
        }
    }
    return loop;
}

int main(int count, char** arguments) {
    const std::set<std::string> names(arguments + 1, arguments + count);
    const auto isWanted = [&](const char* name) { return names.empty() || names.contains(name); };
    for (const Effect& each : effects) {
        if (!isWanted(each.name)) continue;
        Recording recording(each.loop);
        for (const Tone& tone : each.tones) recording.Add(tone);
        for (const Air& air : each.airs) recording.Add(air);
        recording.AddRoom(0.06f);
        recording.SetLevel(each.level);
        if (each.loop == 0) recording.CutSilence();
        recording.Save(each.name);
    }
    for (const Song& each : songs) {
        if (!isWanted(each.name)) continue;
        Recording loop = Play(each);
        loop.AddRoom(0.12f);
        loop.SetLevel(0.07f);
        loop.Save(each.name);
    }
}
