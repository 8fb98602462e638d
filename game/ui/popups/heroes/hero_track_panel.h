#pragma once

#include "game/progress/heroes/hero_tracks.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// A step of a hero's track.
struct RewardTrackItem {
    int milestoneId = 0;  // row of its table
    int toValue = 0;      // the room that it wants
    float progress = 0;   // from the step before
    RewardCell reward = {};
    bool isClaimable = false, isClaimed = false;
};

struct RewardTrackPage {
    std::vector<RewardTrackItem> items;
};

// The track of a hero, four steps on a page.
struct RewardTrackView {
    int recordId = 0;  // hero
    std::string picture;
    int bestValue = 0;  // room, of this season
    bool isLocked = false;
    std::vector<RewardTrackPage> pages = {};
    int currentPage = 0;
    bool hasPrevious = false, hasNext = false;
};

// Panel 34: what endless play gives to each hero for the rooms that he has reached, and gems for the first run of a day.
class HeroTrackPanel : public BasePanel {
public:
    std::vector<RewardTrackView> rows;
    int topHero = 1, topRoom = 0;  // who came farthest in this season
    std::string topName, topPicture;
    int runsDone = 0, runsWanted = 1;  // today
    int bonusGems = HeroTrackManager::dailyGems;
    bool canClaim = false, hasClaimed = false;

    void OnEnter() override;
    void Refresh() override;

    void PreviousPage(int row) { --rows.at(row).currentPage; }
    void NextPage(int row) { ++rows.at(row).currentPage; }
    void Claim(int row, int page, int item);
    void ClaimBonus();

private:
    void RefreshStates();
    static void ShowFirst(RewardTrackView& track);
};
