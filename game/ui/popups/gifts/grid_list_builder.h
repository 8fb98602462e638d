#pragma once

#include "game/progress/level_records.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Panel 18: the milestones on the way through the chapters of the menu's mode, and what they pay. Those that wait, and
// what comes next.
class GridListBuilder : public BasePanel {
public:
    struct Milestone {
        int id = 0, level = 0, stage = 0;  // chapter and room
        bool isAhead = false, isReached = false, isClaimed = false;
        std::vector<RewardCell> rewards = {};
    };
    std::vector<Milestone> window;
    int selected = 0;
    Milestone shown;  // the selected one
    bool hasNext = false;

    void OnEnter() override;
    void Refresh() override;
    void LateUpdate() override { UpdateCellScales(); }
    void Next() { Select(selected + 1); }
    void Previous() { Select(selected - 1); }
    void Claim();

private:
    void Read();
    void Select(int index);
    void UpdateCellScales();  // the chosen one is the largest

    GameMode mode = GameMode::Adventure;
};
