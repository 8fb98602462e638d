#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Panel 13 names and describes one thing. A tap anywhere closes it.
class ItemTip : public BasePanel {
public:
    enum class Kind { Ability = 2, Skill, Material = 5, Gear };

    RewardCell cell;

    void Show(const RewardCell& shown);
    void ShowInfo(int id, Kind kind);  // of gear: its slot + 10 * (quality - 1)
    void SetTexts(const std::string& title, const std::string& text) { cell = {.name = title, .about = text}; }
};
