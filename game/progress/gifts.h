#pragma once

#include "game/progress/heroes/hero_records.h"
#include "game/progress/level_records.h"

// What the player gets at home for coming back and for getting on. Each claim looks, notes, gives and returns what was
// given, for a screen to show: nothing, when there is nothing to take. So whoever presses twice, at midnight or after a
// restart gets it once.

struct GiftRow : ConfigRow {
    Rewards rewards;
    std::string picture;  // none: that of the first reward
};

// The calendar of a week. The days count on which the player comes, so nobody misses one.
struct SignInRow : GiftRow {  // tables/sign_in.json: days 1 to 7 of the first week, and of all later ones
    static constexpr int needed = 14;
};
struct SignInDay {
    int number = 1;  // of today, 1 to 7
    bool isFirstWeek = true;
    bool isTaken = false;
    int total = 0;  // days on which he has taken one

    bool operator==(const SignInDay&) const = default;
};
SignInDay GetSignInDay();
const SignInRow& GetDayGift(int number, bool isFirstWeek);
Rewards ClaimDay();

// Each of them once a day.
struct FreeGiftRow : GiftRow {};  // tables/free_gifts.json: 100 to 104, as the shop numbers them
bool IsFreeGiftTaken(int id);
int CountFreeGifts();  // that wait
Rewards ClaimFreeGift(int id);

// Some levels pay, others open something: then the list is empty. A hero whom the player has already pays his price.
Rewards GetLevelRewards(const PlayerLevelRow& level);
Rewards ClaimLevel(int level);

Rewards ClaimMilestone(int id, GameMode mode);

int CountMeeples(const ConfigRegistryEntry& finish);  // that a hero brings home from the chapter
// What the hero's next finish in a free replay brings: 0 once he has one. It only announces: ClaimFinish pays.
int CountReplayMeeples(GameMode mode, int chapter, int hero);
Rewards ClaimFinish(const ConfigRegistryEntry& finish);
