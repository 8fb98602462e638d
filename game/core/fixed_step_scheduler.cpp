#include "game/core/fixed_step_scheduler.h"
#include "engine/base/log.h"

void FixedStepScheduler::Schedule(int delayMs, Action action) {
    if (delayMs > 0) tasks.emplace(elapsedMs + delayMs, std::move(action));
    else if (delayMs == 0) action();
}

void FixedStepScheduler::Clear() {
    tasks.clear();
    onStep = nullptr;
}

void FixedStepScheduler::Reset() {
    Clear();
    elapsedMs = 0;
}

void FixedStepScheduler::FixedUpdate() {
    if (const Action step = onStep) Guard(this, "step", step);
    while (!tasks.empty() && tasks.begin()->first <= elapsedMs) {
        const Action action = std::move(tasks.begin()->second);
        tasks.erase(tasks.begin());
        Guard(this, "scheduled action", action);
    }
    elapsedMs += stepMs;
}
