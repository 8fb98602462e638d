#pragma once

#include "game/level/level_drop_table.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

std::string WhereInTheRun();  // "chapter 3": what servers hear of an offer in a run

// What costs gems, but nothing the first time and with the month card.
enum class FreeWay { First, Always, WithCard };  // with the card that the player could get

// The base of what the hero is offered between two fights.
class EventPanel : public BasePanel {
public:
    int greeting = 1;  // one of three

    void OnEnter() override;
    void ShowMonthCard();  // a button

protected:
    // What is drawn stays with the run until they part, so a restart in the meantime shows the same.
    virtual std::vector<LevelDrop> Draw() { return {}; }
    virtual void Offer() {}  // fills the panel with the goods, for the hero who stands there
    void DrawAndOffer();
    static const std::vector<LevelDrop>& Goods();

    static bool IsFirst(const char* key);              // only once in a player's life
    static FreeWay WayToFree(const char* firstTaken);  // the key under which that is saved
    static RewardCell CellOf(const LevelDrop& drop);
    static int HealthPrice(float share);             // of the full health, without what the run has added
    static int MostHealthFor(int price);             // at least one point stays
    static void PayHealth(int price);                // until the end of the run
    static void Give(const LevelDrop& drop);         // anything but a skill
    static void Take(std::vector<LevelDrop> drops);  // gives them, and closes; skills are shown one by one
    void Conclude();  // now, and not when the panel closes: a restart does not offer it again
};
