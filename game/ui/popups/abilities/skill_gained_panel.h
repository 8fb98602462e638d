#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Panel 22: the skills that the hero has just got, one after the other. All are his at once, so closing it loses none.
class SkillGainedPanel : public BasePanel {
public:
    RewardCell skill;
    bool isCancelled = false;  // by skill 115

    struct Gained {
        int skill;
        bool isCancelled;
    };
    static Gained Gain(int skill);
    void Show(std::vector<Gained> skills);
    void Continue();  // a tap

private:
    void ShowNext();

    std::vector<Gained> pendingSkills;
};
