#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/gifts/gift_views.h"

// Panel 21: the player has reached a level, and it brings something. If there are more of them, the next one follows.
class RewardPopup : public BasePanel {
public:
    LevelGift gift;

    void OnEnter() override;
    void OnOkClicked();
};
