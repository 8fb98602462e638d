#pragma once

#include "game/run/heroes_and_modes.h"
#include "game/ui/popups/rewards/reward_cells.h"

// What the home screen shows of a hero: on his card, on his page, and when he has something new.
struct HeroCard {
    int heroId = 0;  // 0: he is still being carved
    std::string picture;
    int level = 1, exp = 0, expNeeded = 1;
    bool isHighest = false;  // there is no further level
    bool isLocked = true;
    bool isNew = false;    // he, or one of his abilities, until the player has looked
    bool isGuest = false;  // invited for one run, which is still to come
    int price = 0;         // gems for which he joins; 0 when he is here

    static HeroCard Of(int hero);
};

// An ability that waits for a level of its hero. One who isn't here yet shows all that he could do.
struct UnlockCell : RewardCell {
    int level = 1;
    bool isLocked = false, isNew = false;
};
std::vector<UnlockCell> UnlocksOf(int hero);

std::vector<int> HeroesInOrder();  // as they stand on every screen
