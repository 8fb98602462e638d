#pragma once

#include "game/ui/shows.h"

// A number that stands still until what was won has come out and flown there, and runs up as it lands.
class Arriving {
public:
    std::int64_t Follow(int item);

private:
    std::int64_t shown = -1;  // nothing yet
    int flying = 0;
};

// What the player has, for the counters of every screen: assets/prefabs/ui/home_counters.json.
class Purse : public Screen {
public:
    std::int64_t coins = 0, gems = 0, energy = 0, mostEnergy = 0, meeples = 0;
    int energySeconds = 0;  // until there is one more; 0: it is full, or nobody knows the time
    int level = 1, experience = 0, neededExperience = 0;

    void Refresh() override;

private:
    Arriving arrivingCoins, arrivingGems, arrivingEnergy;
};
