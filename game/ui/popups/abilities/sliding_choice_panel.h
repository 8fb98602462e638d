#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Panel 40: the stargazer begins his run with one of the four elements. Two cards slide in from each side.
class SlidingChoicePanel : public BasePanel {
public:
    std::string hero = "stargazer";
    std::vector<RewardCell> left, right;

    void Awake() override;
    void OnEnter() override;
    void OnChoose(int first, int index);  // the card, counted from `first`

    Timeline& PlayEnterAnimation() override;

private:
    std::vector<int> choiceIds;
    std::vector<std::pair<Ref<GameObject>, Vec3>> homes;  // of its parts
};
