#pragma once

#include "game/ui/popups/run/event_panel.h"

// Panel 12: a pact. It heals a little, and nobody knows which skill it brings before he has signed.
class SkillOfferPanel : public EventPanel {
public:
    int health = 0;  // that he gets at once; none when he is well

    void Claim();
    void Decline();

private:
    void Offer() override;
    static LevelDrop DrawPact();
};
