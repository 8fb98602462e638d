#pragma once

#include "game/progress/rewards.h"
#include "game/save/saved_value.h"

// Gifts that come once in a player's life, for those who had the game before there was something new, or to whom we owe
// something. The home screen shows them.
class OneTimeGifts {
public:
    enum Gift { None, Sorry, Thanks, Update, Gear };

    void SetUp();  // after EquipData

    static Gift Find();               // the next one that waits
    static Rewards Take(Gift gift);   // gives it, once
    static void OrderCompensation();  // something went wrong, and it was our fault

private:
    SavedValue<bool> isSorryDue{"gift_sorry_due"};
    SavedValue<bool> hadThanks{"gift_thanks_given"}, hadUpdate{"gift_update_given"};
};
