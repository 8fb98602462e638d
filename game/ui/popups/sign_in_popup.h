#pragma once

#include "game/progress/reward_cells.h"
#include "game/ui/base_panel.h"

struct SignInDay {
    int day = 1;
    Rewards rewards;
    std::string icon;
    int count = 0;
    bool isClaimed = false, isToday = false;
};

// A reward for each of seven days on which the player comes.
class SignInPopup : public BasePanel {
public:
    std::vector<SignInDay> days;
    bool canClaim = false;

    void Refresh() override;
    void Claim();
};
