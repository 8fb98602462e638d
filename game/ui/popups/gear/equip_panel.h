#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/gear/gear_tile.h"

struct GearStar {
    bool isLit = false;
};
struct GearAction {
    std::string caption;  // key of a text
    std::function<void()> code;
};

// Panel 29: a piece in full, where the player raises, rerolls and locks it. Whoever opens it says what else can be done.
class EquipPanel : public BasePanel {
public:
    enum Mode { Worn = 1, Merge, Look, Unworn };

    GearTile tile;
    std::vector<GearStar> starRow;  // none before the first one is lit
    int level = 1, highestLevel = 1;
    Price coins, material;  // of the next level
    Price die;              // of another bonus
    bool canChange = false;
    bool canLevelUp = false, isHighest = false;
    bool hasStarButton = false, canAddStar = false;
    std::vector<GearAction> actions;

    void Refresh() override;

    // Right after it was opened. Each action has a button; either may be missing.
    void Build(Mode newMode, EquipItem& piece, std::function<void()> onPrimary, std::function<void()> onSecondary);
    void Act(int action);
    void OnLevelUpPressed();
    void OnLevelUpHeld();  // buys on, as long as it can
    void OnRerollClick(int line);
    void OnLockClick();
    void OnStarUpClick();  // leads to panel 47

private:
    bool LevelUp();

    Mode mode = Look;
    Ref<EquipItem> item;
};
