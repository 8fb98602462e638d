#pragma once

#include "game/progress/reward_cells.h"
#include "game/progress/reward_grant.h"
#include "game/ui/base_panel.h"

// Rewards that wait for the player to take them.
class GiftPopup : public BasePanel {
public:
    std::string title;
    Rewards gift;
    std::vector<RewardCell> cells;

    void Refresh() override { cells = CellsOf(gift); }
    void Claim() { GrantRewards(gift), CloseTop(); }
};
