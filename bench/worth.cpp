#include "app/simple_player.h"
#include "bench/chapter.h"
#include "engine/base/clock.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/run/level_controller.h"

#include <fmt/core.h>

// What a hero and his abilities are worth in real rooms: how many lives he spends in the first thirty of a chapter,
// as he comes there, and how long a fight takes him. Whoever is half beaten gets up at once, so luck matters less than in
// runs.cpp.
//     worth 4 8           each hero in the fourth chapter, eight times
//     worth 4 8 2         hero 2
//     worth 4 8 2 2017    who begins with this ability; there may be more

using namespace std::chrono_literals;

namespace {
struct Cost {
    float lives = 0, seconds = 0;
    int fights = 0;
};
}

static void PlayRooms(Stage& stage, Cost& cost) {
    constexpr int lastRoom = 30;
    constexpr float longest = 3600;  // seconds in which nothing ends: something is wrong then
    const LevelController& run = LevelController::get_Instance();
    SimplePlayer player(stage);
    bool fought = false;
    for (float time = 0; run.level <= lastRoom && time < longest; time += 0.1f) {
        player.Play(0.1s);
        if (!run.roomFinished && !Service<Clock>().isPaused) cost.seconds += 0.1f;
        if (std::exchange(fought, !run.roomFinished) && !fought) ++cost.fights;
        if (Hero().HealthShare() > 0.5f) continue;
        cost.lives += 1 - Hero().HealthShare();
        Hero().SetHp(Hero().maxHp);
    }
    cost.lives += 1 - Hero().HealthShare();
}

int main(int count, char** words) {
    const auto number = [&](int word, int usual) { return count > word ? std::stoi(words[word]) : usual; };
    const int chapter = number(1, 1), runs = number(2, 8), only = number(3, 0);
    for (int hero = 1; hero <= heroCount; ++hero) {
        if (only != 0 && only != hero) continue;
        Cost cost;
        for (int seed = 1; seed <= runs; ++seed) {
            Stage stage({.seed = static_cast<std::uint64_t>(seed)});
            EnterAsComer(stage, chapter, hero);
            for (int word = 4; word < count; ++word) ItemEffects::Apply(std::stoi(words[word]));
            PlayRooms(stage, cost);
        }
        fmt::print("chapter {}, hero {}: {:4.1f} lives, {:4.1f} s a fight\n", chapter, hero, cost.lives / runs,
                   cost.seconds / cost.fights);
        std::fflush(stdout);
    }
}
