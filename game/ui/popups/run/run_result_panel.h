#pragma once

#include "game/progress/heroes/hero_records.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

class AudioSource;
struct RunResult;

// A level that fills up before the player's eyes, and rises as often as it takes.
struct GrowingLevel {
    int level = 1;
    int experience = 0, whole = 0;  // for the next one; 0: there is none
    float share = 0;                // of it

    int highest = 1;
    int PlayerLevelRow::*needed = &PlayerLevelRow::playerExperience;
    int left = 0;  // still to come

    void Measure();
    bool Grow(float seconds);  // false when nothing is left
};

// Panel 44: how a run went and what it has brought. All of that is paid already, so it only shows it.
class RunResultPanel : public BasePanel {
public:
    std::string heroName, picture = "figures/pieces/lamplighter";
    std::string place;  // series and chapter
    int room = 0;
    bool isWon = false, isRecord = false;
    std::string best;  // so far, if this was none
    int seconds = 0, monsters = 0, bosses = 0;
    std::vector<RewardCell> loot, gained;
    GrowingLevel player, hero;
    bool hasHero = true;  // else he was only tried out

    void Show(const RunResult& run);
    void Stamp();   // the clip's, when a record is told
    void GoHome();  // the button

    void OnEnter() override;
    void OnExit() override;
    void Refresh() override;

private:
    float untilGrowth = 1;  // seconds
    Ref<AudioSource> growthSound;
};
