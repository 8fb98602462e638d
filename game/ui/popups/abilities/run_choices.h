#pragma once

#include "game/ui/popups/abilities/skill_gained_panel.h"

// Opens what the hero has to choose, and shows what he has found.
class RunChoices : public Component {
public:
    void Awake() override;

private:
    void Open();

    std::vector<SkillGainedPanel::Gained> found;  // that he hasn't seen yet
};
