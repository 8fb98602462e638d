#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/base_panel.h"

// Panel 6: the hero lies on the floor, and for a few seconds he may get up again. That costs wicks, or gems for who has
// too few of them, and nothing in a player's first runs. Now and then a video does it, too, or nothing at all for players
// who have bought the ads away. Whoever opens it looks afterwards whether he did.
class RevivePanel : public BasePanel {
public:
    std::string picture = "figures/pieces/lamplighter";  // of the hero
    int seconds = 0, revivesLeft = 1;
    bool isFree = false;
    Price price;
    int wicks = 0;          // that the player has, if they are enough
    bool hasVideo = false;  // to watch instead

    void OnEnter() override;
    void OnPause() override;
    void OnResume() override;
    void OnExit() override;
    void Refresh() override;

    void OnReviveClicked();  // the buttons
    void OnVideoClicked();

private:
    void CountDown();
    void EndSecond();
    bool Pay() const;
    void StandUp(const char* how);

    bool isNewPlayer = false, isVideoOffered = false;
};
