#pragma once

#include "engine/base/ref.h"

// A number that glides to its target, for counters and bars.
class SmoothValue : public Object {
public:
    // Per second; or, below 0: -4 closes a quarter of the gap in every 60th of a second.
    explicit SmoothValue(double speed, double minStep = 0) : speed(speed), minStep(minStep) {}

    double target = 0, current = 0;
    double speed;
    double minStep;               // in a 60th of a second, for speeds below 0
    bool useScaledDelta = false;  // it follows the time scale of the game

    void Start();
    void Stop();
    void Step();  // part of a frame, once it is started
    bool get_IsDone() const { return current == target; }

private:
    int subscription = 0;  // 0: it is stopped
};
