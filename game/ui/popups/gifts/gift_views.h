#pragma once

#include "game/progress/gifts.h"
#include "game/ui/popups/rewards/reward_list_view.h"

// How gifts look, before they are taken and afterwards.

RewardCell GiftCell(const GiftRow& gift);  // the first thing in it

// What a level of the player brings.
struct LevelGift {
    int level = 0;
    std::string name = {}, about = {};
    RewardCell cell = {};
    std::string what = {};  // is in the cell, if the name doesn't say it
    bool isClaimed = false;
    float road = 0;  // share of its piece of the road that the player has come: 0 to 1

    static LevelGift Of(const LevelRewardRecord& record);
};

// Money and items fly to their counters, from the pressed button if nothing else is said; what has none comes out of a
// chest.
void ShowGiven(const Rewards& given, Ref<GameObject> from = {});
int ChestIn(const Rewards& promised);  // to show them in; 0: there is none
