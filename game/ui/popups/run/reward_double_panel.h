#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/popups/run/event_panel.h"

// Panel 41: the chest of the last boss. What is in it belongs to the run as soon as the panel closes, doubled or not.
class RewardDoublePanel : public EventPanel {
public:
    std::vector<RewardCell> cells;
    FreeWay free = FreeWay::Always;
    Price price;  // of doubling it

    void Refresh() override;
    void OnExit() override;

    // The buttons.
    void DoubleForGems();
    void DoubleFree();

private:
    std::vector<LevelDrop> Draw() override;
    void Offer() override;
    static void Double();
};
