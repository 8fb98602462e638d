#pragma once

#include "game/level/level_drop_table.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

std::string WhereInTheRun();  // "chapter 3": what servers hear of an offer in a run

// Why the player gets for nothing what costs gems otherwise.
enum class FreeWay {
    First,    // he gets it for the first time
    Always,   // he has the month card, or has bought the ads away
    WithCard  // he doesn't, until he has the card
};

// The base of what the hero is offered between two fights.
class EventPanel : public BasePanel {
public:
    int greeting = 1;  // one of three

    void OnEnter() override;
    void ShowMonthCard();  // a button

protected:
    // The goods are drawn once and saved with the run, so a restart shows the same ones.
    virtual std::vector<LevelDrop> Draw() { return {}; }
    virtual void Offer() {}  // fills the panel with the goods, for the hero who stands there
    void DrawAndOffer();
    static const std::vector<LevelDrop>& Goods();

    // One of what the event has on its lists, and the hero doesn't have yet.
    static LevelDrop DrawAbility();
    static LevelDrop DrawSkill(SkillRow::Kind kind);  // an ability, if he has all of that kind

    static bool TakeFirstTime(const char* key);        // true only once for each player
    static FreeWay WayToFree(const char* firstTaken);  // the save key of the first time
    static RewardCell CellOf(const LevelDrop& drop);
    static int HealthPrice(float share);             // of the full health, without what the run has added
    static int MostHealthFor(int price);             // at least one point stays
    static void PayHealth(int price);                // until the end of the run
    static void Give(const LevelDrop& drop);         // anything but a skill
    static void Take(std::vector<LevelDrop> drops);  // gives them, and closes; skills are shown one by one
    void Conclude();  // now, and not when the panel closes: a restart does not offer it again
};
