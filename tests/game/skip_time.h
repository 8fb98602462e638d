#pragma once

#include "engine/base/clock.h"

// As if the machine had slept: its clocks go on, and nobody plays. The game sees it in its next frame.
inline void SkipTime(double seconds) {
    Service<Clock>().sinceBoot += seconds;
    Service<Clock>().date += seconds;
}
