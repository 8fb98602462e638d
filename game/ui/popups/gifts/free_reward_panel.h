#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Panel 45: five gifts, each of them free once a day.
class FreeRewardPanel : public BasePanel {
public:
    struct Gift {
        int id = 0;
        std::vector<RewardCell> cells = {};
        bool isTaken = false;
    };
    std::vector<Gift> gifts;
    int secondsLeft = 0;   // until there are new ones
    std::string occasion;  // "_holiday": the gifts have other names

    void OnEnter() override;
    void Refresh() override;
    void Take(int gift);
    void OpenShop(const std::string& shelf);
};
