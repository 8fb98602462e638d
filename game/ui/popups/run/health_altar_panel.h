#pragma once

#include "game/ui/popups/run/event_panel.h"

// Panel 11: an ability or a skill for a fifth of the hero's health.
class HealthAltarPanel : public EventPanel {
public:
    RewardCell offer;
    int cost = 0;

    void OnAcceptClick();

private:
    std::vector<LevelDrop> Draw() override;
    void Offer() override;
};
