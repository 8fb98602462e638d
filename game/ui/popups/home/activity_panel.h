#pragma once

#include "game/ui/base_panel.h"

// Panels 51 and 52: a hero wants to join. First he announces himself, and on a later day he is there.
class ActivityPanel : public BasePanel {
public:
    int rewardRecordId = 0;  // the hero
    int mode = 0;            // 1: he has come
    std::string name;

    void SetTitle(int newMode) { mode = newMode; }
    void OnClaimClick();

    void OnEnter() override;
};
