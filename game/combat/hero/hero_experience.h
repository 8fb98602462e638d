#pragma once

#include "game/combat/hero/hero_part.h"

#include <cstdint>

// What the hero gains on the way: levels, coins, and the counts that drops and results look at.
class HeroExperience : public HeroPart {
public:
    using HeroPart::HeroPart;

    int runLevel = 1;
    int shownLevel = 1;  // what the screen has told so far
    int levelCap = 10;
    float exp = 0, expNeeded = 0;
    float totalExp = 0;
    int runCoins = 0;

    int killCount = 0, monsterDeaths = 0, roomsCleared = 0;
    int kind6Drops = 0, kind7Drops = 0;
    std::int64_t aliveSeconds = 0;
};
