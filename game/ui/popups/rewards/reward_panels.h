#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Shows what the player has just been given. When it closes, the rewards fly to their counters.
class RewardPanel : public BasePanel {
public:
    Rewards rewards;
    std::vector<RewardCell> cells;

    void OnEnter() override;
    void OnExit() override;
    void Refresh() override;
};

// Panels 37 and 42: a title, perhaps a text, the rewards and a button.
class RewardListPanel : public RewardPanel {
public:
    std::string title, text;

    void Show(const Rewards& given, const std::string& newTitle, const std::string& newText = "");
};
