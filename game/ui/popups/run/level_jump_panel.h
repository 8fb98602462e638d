#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/base_panel.h"

// Panel 33: whoever knows endless play may leave out half of his way for coins, or most of it for gems, and chooses skills
// for what he leaves out. The gate opens when it closes.
class LevelJumpPanel : public BasePanel {
public:
    int coinRoom = 0, gemRoom = 0;  // where they lead; 0: not yet
    int coins = 0, gems = 0;        // what they cost
    Price coinPrice, gemPrice;

    void OnEnter() override;
    void OnExit() override;
    void Refresh() override;

    enum Way { OnFoot = 1, ForCoins, ForGems };
    void Choose(int way);               // the buttons
    static void JumpToLevel(int room);  // through the next exit
};
