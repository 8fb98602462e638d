#pragma once

#include "engine/scene/component.h"
#include "game/core/calls.h"

#include <map>

// Runs actions on the beat of the fixed steps, by a clock in milliseconds: patterns of shots stay the same however fast
// the frames come.
class FixedStepScheduler : public Component {
public:
    using Action = std::function<void()>;
    static constexpr int stepMs = 20;

    int elapsedMs = 0;
    Calls onStep;  // first in every step

    void Schedule(int delayMs, Action action);  // 0: at once; below 0: never
    void Repeat(int firstMs, int intervalMs, const Action& action);
    void Clear();  // drops onStep, too
    void Reset();  // clears it, and turns the clock back

    void FixedUpdate() override;

private:
    std::multimap<int, Action> tasks;  // by their time; those of one time in the order of Schedule
};
