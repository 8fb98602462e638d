#pragma once

#include "game/ui/popups/run/event_panel.h"

// Panel 39: a bonus for the rest of the run, of the player's choice, from a table of charms; or health from a teapot.
class RoomRewardPanel : public EventPanel {
public:
    std::string what = "charms";  // or "teapot"; its texts and pictures are called so
    std::vector<RewardCell> charms;
    int chosen = 0;
    int health = 0;  // of a cup

    void OnChoicePicked(int charm) { chosen = charm; }
    void Buy();

private:
    std::vector<LevelDrop> Draw() override;
    void Offer() override;
    std::string offer;  // in tables/video_offers.json
};
