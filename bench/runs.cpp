#include "app/simple_player.h"
#include "bench/chapter.h"
#include "engine/base/clock.h"
#include "game/combat/hero/player_controller.h"
#include "game/level/run_end.h"
#include "game/run/level_controller.h"

#include <fmt/core.h>

#include <algorithm>
#include <cstdio>

// How far a simple player gets in each chapter with a hero as he comes there, how long a fight takes him, and what he
// brings home. He has no second life.
//     runs            three runs in each chapter, with hero 2
//     runs 1 5        five in the first one
//     runs 4 3 1      three in the fourth one, with hero 1

using namespace std::chrono_literals;

namespace {
struct Fights {
    float seconds = 0;
    int count = 0;

    float Mean() const { return seconds / static_cast<float>(std::max(count, 1)); }
};

struct Course {
    Fights usual, bosses;
    std::string longest;  // usual one
    float longestSeconds = 0;

    void Add(float seconds) {
        const LevelController& run = LevelController::get_Instance();
        Fights& fights = run.IsBossRoom() ? bosses : usual;
        fights.seconds += seconds, ++fights.count;
        if (run.IsBossRoom() || seconds < longestSeconds) return;
        longestSeconds = seconds;
        longest = fmt::format("{:.0f} s in room {} ({})", seconds, run.level, run.currentRoom->map);
    }
};
}

static Course PlayRun(Stage& stage) {
    constexpr float longest = 400, step = 0.1f;  // seconds in which nothing ends: something is wrong then
    const RunResult& result = OnDemand<RunEnd>().last;
    const LevelController& run = LevelController::get_Instance();
    SimplePlayer player(stage);
    Course course;
    float fight = 0, pause = 0;
    while (result.heroKind == 0 && fight < longest && pause < longest) {
        player.Play(0.1s);
        const bool isOver = run.roomFinished;
        if (isOver && fight > 0) course.Add(std::exchange(fight, 0));
        if (!isOver && !Service<Clock>().isPaused) fight += step;
        pause = isOver || Service<Clock>().isPaused ? pause + step : 0;
    }
    if (result.heroKind == 0) {
        fmt::print("stuck in room {} ({}), {}\n", run.level, run.roomId,
                   fight > 0 ? "fighting" : "with nobody to fight");
        RunEnd::FinishRun(false);
    }
    return course;
}

int main(int count, char** words) {
    const auto number = [&](int word, int usual) { return count > word ? std::stoi(words[word]) : usual; };
    const int only = number(1, 0), runs = number(2, 3), hero = number(3, 2);
    for (int chapter = 1; chapter <= static_cast<int>(std::size(chapterComers)); ++chapter)
        for (int seed = 1; seed <= runs && (only == 0 || only == chapter); ++seed) {
            Stage stage({.seed = static_cast<std::uint64_t>(seed)});
            EnterAsComer(stage, chapter, hero);
            const Course course = PlayRun(stage);
            const RunResult& run = OnDemand<RunEnd>().last;
            fmt::print("chapter {}, room {:2}{} {:4.1f} minutes, {:2.0f} s a fight, {:3.0f} s a boss, at most {};",
                       chapter, run.level, run.isWon ? "!" : ":", static_cast<float>(run.gains.aliveSeconds) / 60,
                       course.usual.Mean(), course.bosses.Mean(), course.longest);
            fmt::print(" {} abilities, {} coins, {} other finds\n", run.abilities.size(), run.gains.runCoins,
                       run.rewards.size());
            fmt::print("{}", stage.Log());
            std::fflush(stdout);
        }
}
