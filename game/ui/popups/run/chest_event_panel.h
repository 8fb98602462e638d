#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/popups/run/event_panel.h"

// Panel 7: the stranger gives an ability away, or sells a skill.
class ChestEventPanel : public EventPanel {
public:
    RewardCell offer;
    bool isSkill = false;
    FreeWay free = FreeWay::Always;
    Price price;  // of a skill that isn't free

    void Refresh() override;
    void Pick();

private:
    std::vector<LevelDrop> Draw() override;
    void Offer() override;
};
