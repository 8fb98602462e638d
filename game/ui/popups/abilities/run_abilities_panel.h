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
