#include "game/core/fixed_step_scheduler.h"
#include "engine/base/log.h"

void FixedStepScheduler::Schedule(int delayMs, Action action) {
    if (delayMs > 0) tasks.emplace(elapsedMs + delayMs, std::move(action));
    else if (delayMs == 0) action();
}

void FixedStepScheduler::Repeat(int firstMs, int intervalMs, const Action& action) {
    Schedule(firstMs, [this, intervalMs, action] {
        Repeat(intervalMs, intervalMs, action);
        action();
    });
}

void FixedStepScheduler::Clear() {
    tasks.clear();
    onStep.Clear();
}

void FixedStepScheduler::Reset() {
    Clear();
    elapsedMs = 0;
}

void FixedStepScheduler::FixedUpdate() {
    Guard(this, "step", [this] { onStep.Send(); });
    while (!tasks.empty() && tasks.begin()->first <= elapsedMs) {
        const Action action = std::move(tasks.begin()->second);
        tasks.erase(tasks.begin());
        Guard(this, "scheduled action", action);
    }
    elapsedMs += stepMs;
}
