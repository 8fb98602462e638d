#include <sndfile.hh>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <numbers>
#include <regex>
#include <set>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

// Plays a piece of music, written as text, into a file that repeats without a seam. The build does it for the game; to
// hear the music box and the bass alone:
//     build/debug/make_music assets/music/home.txt home.ogg box bass
// The program also tells where a note lies beyond its instrument, or grates against another one. How a piece is written
// stands in assets/music/README.md.

constexpr int rate = 32000;
constexpr float breath = 5;  // seconds; what is blown or bowed wanes as slowly as this

struct Partial {
    float ratio, volume, decay;  // to the note's pitch, volume and decay
};
struct Air {  // noise around one pitch, at the beginning of a note
    float pitch = 0, volume = 0, decay = 0;
};
struct Instrument {
    float volume;                  // makes all of them equally loud
    float side;                    // -1 left, 1 right
    float attack, decay, damping;  // seconds; the decay at A4, the damping after a note's end
    int first, chord;              // the lowest pitch of a plain 1, and of a chord's tones
    int low, high;                 // what it can play; a drum has one pitch only
    std::vector<Partial> body;
    Air air = {};
};

static const std::vector<Partial> tine{{1, 1, 1}, {2, 0.3f, 0.7f}, {5.4f, 0.18f, 0.2f}, {8.9f, 0.05f, 0.08f}};
static const std::vector<Partial> comb{{1, 1, 1}, {2, 0.2f, 0.6f}, {3.01f, 0.14f, 0.35f}, {6.3f, 0.08f, 0.12f}};
static const std::vector<Partial> plank{{1, 1, 1}, {3.93f, 0.35f, 0.35f}, {9.2f, 0.07f, 0.12f}};
static const std::vector<Partial> gut{{1, 1, 1},           {2, 0.7f, 0.8f}, {3, 0.46f, 0.65f},
                                      {4.01f, 0.3f, 0.5f}, {5, 0.2f, 0.4f}, {7, 0.1f, 0.3f}};
static const std::vector<Partial> cane{{1, 1, 1},        {2, 0.06f, 0.6f}, {3, 0.34f, 0.5f},
                                       {4, 0.05f, 0.3f}, {5, 0.13f, 0.3f}, {7, 0.05f, 0.2f}};
static const std::vector<Partial> flute{{1, 1, 1}, {2, 0.3f, 0.5f}, {3, 0.12f, 0.3f}, {4, 0.03f, 0.2f}};
static const std::vector<Partial> reeds{{1, 1, 1},        {1.005f, 0.7f, 1}, {2, 0.5f, 0.8f},  {2.01f, 0.35f, 0.8f},
                                        {3, 0.32f, 0.6f}, {4, 0.2f, 0.5f},   {5, 0.12f, 0.4f}, {6, 0.06f, 0.3f}};
static const std::vector<Partial> felt{{0.998f, 1, 1},    {1.003f, 1, 1},   {2, 0.25f, 1},
                                       {2.007f, 0.2f, 1}, {3, 0.12f, 0.7f}, {4, 0.05f, 0.5f}};
static const std::vector<Partial> thick{
    {1, 1, 1}, {2, 0.6f, 0.7f}, {3, 0.3f, 0.5f}, {4, 0.14f, 0.4f}, {5, 0.06f, 0.3f}};
static const std::vector<Partial> skin{{1, 1, 1}, {1.6f, 0.4f, 0.5f}, {2.3f, 0.15f, 0.3f}};
static const std::vector<Partial> block{{1, 1, 1}, {2.57f, 0.3f, 0.6f}};

static const std::map<std::string, Instrument> instruments = {
    {"kalimba", {0.7f, -0.15f, 0.003f, 0.75f, 0.18f, 62, 60, 55, 88, tine, {900, 0.1f, 0.01f}}},
    {"box", {0.6f, 0.2f, 0.002f, 1.3f, 0.3f, 69, 72, 67, 98, comb}},
    {"marimba", {0.98f, 0.3f, 0.003f, 0.32f, 0.3f, 62, 53, 45, 84, plank}},
    {"pluck", {0.62f, -0.35f, 0.003f, 0.8f, 0.3f, 62, 50, 45, 84, gut}},
    {"clarinet", {0.54f, 0.1f, 0.06f, breath, 0.07f, 58, 53, 50, 84, cane, {1200, 0.04f, 0.08f}}},
    {"ocarina", {0.54f, -0.1f, 0.05f, breath, 0.08f, 62, 65, 57, 88, flute, {2200, 0.05f, 0.1f}}},
    {"accordion", {0.4f, 0.25f, 0.06f, breath, 0.12f, 58, 53, 48, 84, reeds}},
    {"pad", {0.25f, -0.2f, 0.35f, breath, 0.35f, 62, 53, 45, 84, felt}},
    {"bass", {0.62f, 0, 0.006f, 0.4f, 0.1f, 36, 38, 36, 60, thick, {500, 0.1f, 0.02f}}},
    {"drum", {1.7f, 0.05f, 0.003f, 0.035f, 0.2f, 0, 0, 42, 42, skin, {400, 0.2f, 0.02f}}},
    {"wood", {1.2f, -0.4f, 0.001f, 0.04f, 0.2f, 0, 0, 76, 76, block}},
    {"shaker", {0.8f, 0.45f, 0.001f, 0.02f, 0.1f, 0, 0, 84, 84, {}, {5600, 1, 0.025f}}},
    {"brush", {1.9f, 0.35f, 0.001f, 0.02f, 0.1f, 0, 0, 84, 84, {}, {1800, 1, 0.05f}}},
};

static const std::map<std::string, float> marks = {{"pp", 0.16f}, {"p", 0.25f}, {"mp", 0.4f}, {"mf", 0.63f}, {"f", 1}};

using Bars = std::vector<std::vector<std::string>>;

struct Line {
    std::string name;  // of its instrument
    float from, to;    // how strong, at the section's beginning and end
    Bars bars;
};
struct Section {
    Bars chords;
    std::vector<Line> lines;
};
struct Note {
    float start, length;  // beats
    int pitch;            // 69 is A4
    float strength;
    std::string name, place;
};

static std::vector<std::string> Find(const std::string& text, const char* pattern) {
    const std::regex regex(pattern);
    return {std::sregex_token_iterator(text.begin(), text.end(), regex), {}};
}

static Bars ReadBars(const std::string& text, const char* sign) {
    Bars bars;
    for (const std::string& each : Find(text, "[^|]+")) bars.push_back(Find(each, sign));
    return bars;
}

class Piece {
public:
    float tempo = 100, meter = 4, swing = 0;  // beats a minute, beats a bar, share of a beat
    float beats = 0;
    std::vector<Note> notes;

    explicit Piece(const std::string& path) {
        std::ifstream file(path);
        if (!file) throw std::runtime_error("cannot read " + path);
        std::string text, order;
        for (int number = 1; std::getline(file, text); ++number) {
            try {
                Read(text, order);
            } catch (const std::exception&) {
                throw std::runtime_error(path + ":" + std::to_string(number) + ": cannot read " + text);
            }
        }
        for (const std::string& name : Find(order, "[^ ]+")) {
            if (!sections.contains(name)) throw std::runtime_error(path + ": no section " + name);
            const Section& section = sections.at(name);
            for (const Line& line : section.lines) Play(name, section, line);
            beats += meter * static_cast<float>(section.chords.size());
        }
        if (notes.empty()) throw std::runtime_error(path + ": nothing to play");
    }

private:
    void Read(const std::string& line, std::string& order) {
        std::istringstream words(line);
        std::string word;
        if (!(words >> word) || word[0] == '#') return;
        if (word == "tempo") words >> tempo;
        else if (word == "meter") words >> meter;
        else if (word == "swing") words >> swing;
        else if (word == "play") std::getline(words, order);
        else if (word == "scale")
            for (int& each : scale) words >> word, each = ReadTone(word);
        else ReadSection(word, words);
        if (tempo <= 0 || meter <= 0) throw std::runtime_error("too slow");
    }

    static int ReadTone(const std::string& name) {  // "Bb"
        static const std::string tones = "C D EF G A B";
        return static_cast<int>(tones.find(name[0])) + (name[1] == '#') - (name[1] == 'b');
    }

    void ReadSection(const std::string& word, std::istringstream& words) {
        std::string next, rest;
        words >> next;
        std::getline(words, rest);
        if (word == "section") {  // "section second from first"
            current = next;
            const std::vector<std::string> from = Find(rest, "[^ ]+");
            sections[current] = from.empty() ? Section{} : sections.at(from.back());
            return;
        }
        Section& section = sections.at(current);
        if (word == "chords") {
            section.chords = ReadBars(next + rest, "[^ ]+");
            return;
        }
        instruments.at(word);
        std::erase_if(section.lines, [&](const Line& each) { return each.name == word; });
        if (next == "off") return;
        const std::vector<std::string> strength = Find(next, "[^<>]+");  // "mp" or "p<mf"
        const Bars bars = ReadBars(rest, "[#b]?[^ ',][',]*");
        section.lines.push_back({word, marks.at(strength.at(0)), marks.at(strength.back()), bars});
        if (bars.empty()) throw std::runtime_error("no bars");
    }

    void Play(const std::string& name, const Section& section, const Line& line) {
        std::size_t sounding = notes.size();  // the first of those that a "-" makes longer
        for (std::size_t bar = 0; bar < section.chords.size(); ++bar) {
            const std::vector<std::string>& signs = line.bars[bar % line.bars.size()];
            const std::vector<std::string>& chords = section.chords[bar];
            const float step = 1 / static_cast<float>(signs.size());
            for (std::size_t i = 0; i < signs.size(); ++i) {
                if (signs[i] == "-") {
                    for (std::size_t each = sounding; each < notes.size(); ++each) notes[each].length += step * meter;
                    continue;
                }
                sounding = notes.size();
                const float time = static_cast<float>(bar) + static_cast<float>(i) * step;
                const float done = time / static_cast<float>(section.chords.size());
                const float strength = line.from + (line.to - line.from) * done;
                for (int pitch : Pitches(signs[i], chords[i * chords.size() / signs.size()], line.name))
                    notes.push_back({beats + time * meter, step * meter, pitch, strength, line.name,
                                     name + ", bar " + std::to_string(bar + 1)});
            }
        }
    }

    int Tone(const std::string& degree) const {
        const int sharp = (degree[0] == '#') - (degree[0] == 'b');
        return scale.at(degree[sharp != 0] - '1') + sharp;
    }

    std::vector<int> Pitches(const std::string& sign, const std::string& chord, const std::string& name) const {
        const Instrument& by = instruments.at(name);
        if (sign == ".") return {};
        if (by.low == by.high) return {by.low};
        const auto octaves = static_cast<int>(std::ranges::count(sign, '\'') - std::ranges::count(sign, ','));
        if (sign.find_first_of("1234567") != std::string::npos) {
            const int above = (Tone(sign) - scale[0] + 12) % 12;
            return {FirstFrom(by.first, scale[0]) + above + 12 * octaves};
        }
        std::vector<int> tones;
        for (const std::string& each : Find(chord, "[#b]?[1-7]")) tones.push_back(FirstFrom(by.chord, Tone(each)));
        if (name != "bass") {
            if (tones.size() > 3) tones.erase(tones.begin());  // it is the bass's alone
            std::ranges::sort(tones);  // so all chords lie within one octave, and each voice hardly moves
        }
        if (sign == "*") return tones;
        const std::size_t which = std::string("rstu").find(sign[0]);
        if (which >= tones.size()) throw std::runtime_error(name + ": no " + sign + " in the chord " + chord);
        return {tones[which] + 12 * octaves};
    }

    static int FirstFrom(int pitch, int tone) { return pitch + (tone - pitch % 12 + 24) % 12; }

    std::array<int, 7> scale{};
    std::map<std::string, Section> sections;
    std::string current;
};

static void Check(const Piece& piece) {
    static const char* const names[] = {"C", "C#", "D", "Eb", "E", "F", "F#", "G", "Ab", "A", "Bb", "B"};
    const auto tell = [](const Note& note) {
        return note.name + " " + names[note.pitch % 12] + std::to_string(note.pitch / 12 - 1);
    };
    std::set<std::string> faults;
    for (const Note& one : piece.notes) {
        const Instrument& by = instruments.at(one.name);
        if (one.pitch < by.low || one.pitch > by.high) faults.insert(one.place + ": beyond its range: " + tell(one));
        for (const Note& other : piece.notes) {
            if (other.name == one.name || other.pitch <= one.pitch || (other.pitch - one.pitch) % 12 != 1) continue;
            if (by.low == by.high || instruments.at(other.name).low == instruments.at(other.name).high) continue;
            const float start = std::max(one.start, other.start);
            const float together = std::min(one.start + one.length, other.start + other.length) - start;
            const bool passes = together < 0.51f && start != std::floor(start);  // a short one between two beats
            if (together > 0.01f && !passes) faults.insert(one.place + ": " + tell(one) + " against " + tell(other));
        }
    }
    for (const std::string& each : faults) std::cout << "  " << each << "\n";
}

static std::uint32_t noise;
static float Noise() {  // -1 to 1
    noise = noise * 1664525 + 1013904223;
    return static_cast<float>(static_cast<std::int32_t>(noise)) / 2147483648.0f;
}

using Moment = std::array<float, 2>;  // left and right

class Recording {
public:
    // What sounds beyond its end goes on at its start.
    explicit Recording(float seconds) : samples(static_cast<std::size_t>(std::lround(seconds * rate))) {}

    void Add(const Instrument& by, float start, float length, int key, float strength) {
        const float pitch = 440 * std::exp2(static_cast<float>(key - 69) / 12);
        const float decay = by.decay * std::sqrt(440 / pitch);  // low notes last longer
        for (const Partial& each : by.body) {
            const float volume = by.volume * each.volume * std::pow(strength, 1 + 0.12f * (each.ratio - 1));
            float phase = 0;
            Ring(by, start, length, decay * each.decay, volume, [&](float time) {
                const float trembling = by.decay == breath ? 0.003f * std::min(time, 1.0f) * std::sin(33 * time) : 0;
                phase += pitch * each.ratio * (1 + trembling) / rate;
                phase -= std::floor(phase);
                return std::sin(2 * std::numbers::pi_v<float> * phase);
            });
        }
        if (by.air.volume == 0) return;
        float low = 0, band = 0;
        const float step = 2 * std::sin(std::numbers::pi_v<float> * by.air.pitch / rate);
        Ring(by, start, length, by.air.decay, by.volume * by.air.volume * strength, [&](float) {
            low += step * band;
            band += step * (Noise() - low - band);
            return band;
        });
    }

    // A room of wood around it: eight echoes that feed each other. The second round hears the end of the first.
    void AddRoom(float share) {
        constexpr std::array<int, 8> lengths = {997, 1153, 1327, 1559, 1801, 2053, 2311, 2593};
        std::array<std::vector<float>, 8> echoes;
        for (std::size_t i = 0; i < 8; ++i) echoes[i].resize(lengths[i]);
        std::array<float, 8> dull{};
        const std::vector<Moment> dry = samples;
        for (std::size_t time = 0; time < 2 * dry.size(); ++time) {
            float sum = 0;
            for (std::size_t i = 0; i < 8; ++i) {
                dull[i] += 0.4f * (echoes[i][time % lengths[i]] - dull[i]);
                sum += dull[i];
            }
            for (std::size_t i = 0; i < 8; ++i) {
                echoes[i][time % lengths[i]] = dry[time % dry.size()][i % 2] + 0.75f * (dull[i] - sum / 4);
                if (time >= dry.size()) samples[time - dry.size()][i % 2] += share * dull[i];
            }
        }
    }

    // As loud as the ear hears it, in LUFS. Rare peaks bend softly.
    void SetLoudness(float wanted) {
        double power = 0;
        for (std::size_t side = 0; side < 2; ++side) {
            double slow = 0, slower = 0;  // the ear hears little below 60 Hz, and more above 1500 Hz
            for (const Moment& each : samples) {
                slow += 0.0075 * (each[side] - slow);
                slower += 0.26 * (each[side] - slower);
                const double heard = each[side] - slow + 0.58 * (each[side] - slower);
                power += heard * heard / static_cast<double>(samples.size());
            }
        }
        const float gain = std::pow(10.0f, (wanted + 1.1f) / 20) / static_cast<float>(std::sqrt(power));
        for (Moment& moment : samples)
            for (float& each : moment) each = 0.8f * std::tanh(each * gain / 0.8f);
    }

    void Save(const std::string& path) const {
        SndfileHandle file(path, SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, 2, rate);
        if (file.error()) throw std::runtime_error(path + ": " + file.strError());
        double quality = 0.4;
        file.command(SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
        for (std::size_t at = 0; at < samples.size(); at += rate)  // the encoder cannot take a long piece at once
            file.writef(samples[at].data(), static_cast<sf_count_t>(std::min<std::size_t>(rate, samples.size() - at)));
    }

private:
    template <typename Wave>
    void Ring(const Instrument& by, float start, float length, float decay, float volume, const Wave& wave) {
        const Moment sides = {volume * std::sqrt(0.5f - by.side / 2), volume * std::sqrt(0.5f + by.side / 2)};
        const float held = std::exp(-1 / (decay * rate)), damped = held * std::exp(-1 / (by.damping * rate));
        auto at = static_cast<std::size_t>(start * rate);
        float level = 1;
        for (float time = 0; level * volume > 0.0002f; time += 1.0f / rate, ++at) {
            const float attack = std::min(1.0f, time / by.attack);
            const float sample = level * attack * attack * (3 - 2 * attack) * wave(time);
            for (std::size_t side = 0; side < 2; ++side) samples[at % samples.size()][side] += sides[side] * sample;
            level *= time < length ? held : damped;
        }
    }

    std::vector<Moment> samples;
};

static Recording Play(const Piece& piece, const std::set<std::string>& wanted) {
    const float beat = 60 / piece.tempo;
    Recording loop(piece.beats * beat);
    for (const Note& note : piece.notes) {
        if (!wanted.empty() && !wanted.contains(note.name)) continue;
        const float whole = std::floor(note.start), part = note.start - whole;
        const float swung = part < 0.5f ? part * (1 + 2 * piece.swing) : part + piece.swing * 2 * (1 - part);
        const float late = 0.006f + 0.006f * Noise();  // a human plays
        const bool first = std::fmod(note.start, piece.meter) == 0;
        const float strength = note.strength * (first ? 1 : part == 0 ? 0.92f : 0.85f) * (1 + 0.07f * Noise());
        loop.Add(instruments.at(note.name), (whole + swung) * beat + late, note.length * beat, note.pitch, strength);
    }
    return loop;
}

int main(int count, char** arguments) try {
    if (count < 3) throw std::runtime_error("make_music piece.txt sound.ogg [instrument ...]");
    const Piece piece(arguments[1]);
    std::cout << arguments[1] << ": " << piece.beats * 60 / piece.tempo << " s\n";
    Check(piece);
    Recording loop = Play(piece, {arguments + 3, arguments + count});
    loop.AddRoom(0.07f);
    loop.SetLoudness(-18);
    const std::string path = arguments[2];
    loop.Save(path + ".part");  // so that nobody takes half a piece for a whole one
    std::filesystem::rename(path + ".part", path);
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}
