#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/popups/run/event_panel.h"

// Panel 7: the stranger gives an ability away, or sells a skill. The first skill is free.
class ChestEventPanel : public EventPanel {
public:
    RewardCell offer;
    bool isSkill = false, isFree = true;
    std::string skillText;
    Price price;  // of a skill

    void Refresh() override;
    void Pick();

private:
    void Offer() override;
    LevelDrop drop;
};
