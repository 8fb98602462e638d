#pragma once

#include "game/ui/popups/run/event_panel.h"

// Panel 14: three cards, face down. Whichever the hero turns over, the same skill is on it, and it may be a bad one.
class SkillCardPanel : public EventPanel {
public:
    enum class Stage { Choosing, Turning, Good, Bad, Declined };

    Stage stage = Stage::Choosing;
    int picked = -1;
    bool isTurned = false;  // he sees what he has got
    RewardCell skill;

    void Pick(int card);
    void Decline();
    void Confirm();  // takes the skill, or leaves without one

private:
    std::vector<LevelDrop> Draw() override;
    void Offer() override;
    void TurnOver();
};
