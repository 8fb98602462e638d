#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Panel 38: the room modifiers that are in force from now on.
class RunAbilitiesPanel : public BasePanel {
public:
    std::vector<RewardCell> badges;
    int rooms = 50;  // for which they hold

    void OnEnter() override;
};

// Panel 41: the chest of the last boss. What is in it belongs to the run as soon as the panel closes, doubled or not.
class RewardDoublePanel : public BasePanel {
public:
    std::vector<RewardCell> cells;
    int greeting = 1;     // one of two
    bool isFree = false;  // to double it: the first time, and for players without ads or with a month card
    std::string freeText;

    void OnEnter() override;
    void OnExit() override;
    void Double();

private:
    int coins = 0, gems = 0, multiplier = 1;
};
