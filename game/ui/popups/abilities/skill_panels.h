#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Panel 22: the skills that the hero has just got, one after the other. All are his at once, so closing it loses none.
class SkillGainedPanel : public BasePanel {
public:
    RewardCell skill;
    bool isCancelled = false;  // by skill 115

    void ShowNext(const std::vector<int>& skills);
    void Continue();  // a tap

private:
    struct Gained {
        int skill;
        bool isCancelled;
    };
    void Show();

    std::vector<Gained> pendingSkills;
};

// Panel 12: a stranger's pact. It heals a little, and nobody knows which one it is before he has signed.
class SkillOfferPanel : public BasePanel {
public:
    int greeting = 1;  // one of three
    int health = 0;    // that it gives at once

    void OnEnter() override;
    void Claim();
};
