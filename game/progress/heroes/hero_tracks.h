#pragma once

#include "game/data/player/registry.h"
#include "game/data/tables/data_table.h"
#include "game/progress/rewards.h"
#include "game/save/saved_value.h"

// A step of the tracks: tables/hero_tracks.json.
struct TierRow : ConfigRow {
    int threshold = 0;  // room of endless play
    Rewards rewards;    // one for each hero, in their order
};
struct TierRecord : RegistryRecord<TierRow> {
    std::vector<int> claimedHeroes;
};

// Endless play: when it opens, and what it gives. Each hero has a track of rewards for the rooms that he has reached, and
// the first run of each day gives gems. All of it begins anew with a season; how far he ever came stays.
class HeroTrackManager {
public:
    void SetUp();  // after GameDataManager

    static bool IsUnlocked();
    static bool GetNewContentFlag();      // it is open, and the player has not been there
    static bool ConsumeNewContentFlag();  // now he has; tells what it was

    enum Slot { Locked, Claimable, Claimed, Nothing };
    static Slot GetSlotState(int hero, int tier);
    static int GetPoints(int hero);                // his farthest room of this season
    static int NextThreshold(int hero);            // that has something for him; -1: he has been everywhere
    static Rewards ClaimTier(int hero, int tier);  // gives it once, and returns what it was

    static void CountRun();  // one has ended
    enum class Daily { Waits, Claimable, Claimed };
    static Daily GetDailyState();
    static bool ClaimDailyGems();
    static constexpr int dailyGems = 50;

    static int CountClaimable();

private:
    static void ResetSeason();

    SavedValue<bool> newContentFlag{"endless_new", true};
    SavedValue<int> savedSeason{"season", 1};
};
