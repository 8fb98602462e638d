#include "app/simple_player.h"
#include "game/level/run_end.h"
#include "game/run/level_controller.h"

#include <fmt/core.h>

#include <algorithm>
#include <cstdio>

// How far a simple player gets with a new hero, and how long each fight takes him.
//     runs        five runs
//     runs 20     so many

using namespace std::chrono_literals;

int main(int count, char** words) {
    for (int seed = 1; seed <= (count > 1 ? std::stoi(words[1]) : 5); ++seed) {
        Stage stage({.asset = "scenes/run.json", .seed = static_cast<std::uint64_t>(seed)});
        SimplePlayer player(stage);
        int seconds = 0;
        while (!OnDemand<RunEnd>().isNew && seconds < 3600) player.Play(1s), ++seconds;
        const int room = OnDemand<RunEnd>().last.level;
        fmt::print("room {:2} after {:4} s, {:2} s for each\n", room, seconds, seconds / std::max(room, 1));
        std::fflush(stdout);
    }
}
