#pragma once

#include "engine/ui/controls.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/gifts/gift_views.h"

// Panel 35: what all levels of the player bring, as a road on which he moves on. If some of them wait, it walks there and
// takes one after the other.
class LevelRewardRoad : public BasePanel {
public:
    std::vector<LevelGift> levels;
    bool isWalking = false;  // and cannot be closed

    void OnEnter() override;
    void OnLocateClicked() { MoveTo(LastClaimed()); }

private:
    void Read();
    int LastClaimed() const;  // its place; the first one if there is none
    void MoveTo(int place);
    void PlayClaimSequence();
};
