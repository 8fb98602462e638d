#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// What sounds at one moment of a recording; all times in seconds.
struct Partial {
    float ratio, volume, decay;  // to the tone's pitch, volume and decay
};
struct Tone {
    float start, pitch, volume, decay;
    const std::vector<Partial>& body;
    float slide = 1;  // the pitch at its end, as a share of that at its start
    float attack = 0.002f;
    float tremble = 0;  // times a second: 10 to 25 rattle, 30 to 70 growl
};
struct Air {  // noise around one pitch
    float start, pitch, volume, decay;
    float slide = 1, attack = 0.002f, width = 0.7f, tremble = 0;
};

// One sound, until it is a file. The same tones give the same file.
class Recording {
public:
    // A loop has a fixed length, and what sounds beyond its end goes on at its start. Others last as long as they sound.
    explicit Recording(float loopSeconds = 0);

    void Add(const Tone& tone);
    void Add(const Air& air);
    void AddRoom(float share);  // a small one around it
    // In decibels of the loudest moment, as the ear has it: it takes 0.1 s to hear, and hears low tones less.
    void SetLoudness(float decibels);
    void CutSilence();
    void Save(const std::string& name) const;

private:
    float Noise();                          // -1 to 1
    void Amplify(float factor, float top);  // above which no peak rises: it bends
    void Play(float start, float decay, float attack, float volume, const std::function<float(float time)>& wave);

    std::vector<float> samples;
    const bool loops;
    std::uint32_t noise = 0;
};
