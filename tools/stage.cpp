#include "app/stage.h"

#include <fmt/format.h>

#include <cstdio>

// tools/stage [--seed=N] [--size=WIDTHxHEIGHT] ASSET [STEP]...
// Opens a scene or prefab without a display and plays the steps of app/stage_script.cpp:
//     tools/stage prefabs/units/hero.json 'run 0.5' 'strip walk.png 6 0.05' 'state hero'
int main(int count, char** arguments) {
    Stage::Settings settings{.picture = {720, 1280}, .withLibrary = true};
    std::string steps;
    for (int i = 1; i < count; ++i) {
        const std::string word = arguments[i];
        unsigned long long seed;
        if (std::sscanf(word.c_str(), "--seed=%llu", &seed) == 1) settings.seed = seed;
        else if (std::sscanf(word.c_str(), "--size=%dx%d", &settings.picture.x, &settings.picture.y) == 2) continue;
        else if (settings.asset.empty()) settings.asset = word;
        else steps += word + '\n';
    }
    try {
        Stage(settings).Play(steps);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
