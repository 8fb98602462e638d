#pragma once

#include "game/data/player/counter.h"

#include <cstdint>

class DayCounterKeys {
public:
    static int Add(Counter counter, std::int64_t n = 1);  // returns the total
    static int GetToday(Counter counter);
    static int GetTotal(Counter counter);

    // Whoever has bought the ads away would never reach the tasks that count them, and gets a hundred for it, once.
    static void GiveAdsBonus();
};
