#pragma once

#include "engine/base/clock.h"
#include "engine/base/services.h"

#include <cmath>

// A stopwatch that the player cannot turn: it counts since the machine was switched on. It starts stopped.
class UptimeClock {
public:
    void Start() {
        if (!std::exchange(isRunning, true)) elapsed = NowMs() - elapsed;
    }
    void Stop() {
        if (std::exchange(isRunning, false)) elapsed = NowMs() - elapsed;
    }
    void Reset() { *this = {}; }
    void Restart() {
        Reset();
        Start();
    }

    std::int64_t ElapsedMilliseconds() const { return isRunning ? NowMs() - elapsed : elapsed; }
    std::int64_t ElapsedSeconds() const { return ElapsedMilliseconds() / 1000; }

    static std::int64_t NowMs() { return std::llround(Service<Clock>().sinceBoot * 1000); }

private:
    std::int64_t elapsed = 0;  // milliseconds; while it runs: when it would have started, had it never stopped
    bool isRunning = false;
};
