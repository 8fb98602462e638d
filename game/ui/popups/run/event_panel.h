#pragma once

#include "game/level/level_drop_table.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

std::string WhereInTheRun();  // "chapter 3": what servers hear of an offer in a run

// The base of what the hero is offered between two fights.
class EventPanel : public BasePanel {
public:
    int greeting = 1;  // one of three

    void OnEnter() override;

protected:
    virtual void Offer() {}  // fills the panel, for the hero who stands there
    static RewardCell CellOf(const LevelDrop& drop);
    static int HealthPrice(float share);                    // of the full health, without what the run has added
    static int MostHealthFor(int price);                    // at least one point stays
    static void PayHealth(int price);                       // until the end of the run
    static void Give(const LevelDrop& drop);                // anything but a skill
    static void Take(const std::vector<LevelDrop>& drops);  // gives them, and closes; skills are shown one by one
    void Conclude();  // now, and not when the panel closes: a restart does not offer it again
};
