#pragma once

#include "game/progress/heroes/upgrades.h"
#include "game/progress/shop/price.h"
#include "game/ui/popups/upgrades/reward_reel.h"

// A way in which all heroes grow, with its place on the board.
struct UpgradeSlotView : RewardCell {
    UpgradeKind kind = UpgradeKind::Health;
    int level = 0;
    float reach = 0;  // of its corner of the chart, from the middle: 0 to 1
};

// The upgrades that every hero profits from, bought step by step. Which one comes next is fixed, but the reel makes a
// secret of it. A page of the home screen, and also shown above the page of a hero.
class UpgradePanel : public Screen {
public:
    std::vector<UpgradeSlotView> slotViews;  // as they stand around the board
    Ref<RewardReel> roller;
    Price price;              // of the next step
    bool canUpgrade = false;  // as far as the player's level goes
    int nextLevel = 0;        // allows one more; 0: nothing to wait for
    bool isComplete = false;
    bool canClose = false;
    std::function<void()> onClose;

    void Show();
    void OnUpgradeClick();
    void OnCloseClick();
    void ShowKindTip(int slot);

    void Awake() override;
    void Refresh() override;

private:
    void SelectKind(UpgradeKind kind, bool animate);
    void RollDone(UpgradeKind kind);

    bool isRolling = false;
};
