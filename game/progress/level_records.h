#pragma once

#include "game/data/player/registry.h"
#include "game/data/tables/level_row.h"
#include "game/progress/rewards.h"
#include "game/run/heroes_and_modes.h"

// The note that a hero has finished a chapter, to be celebrated at home.
struct ConfigRegistryEntry {
    int entryId = 0;  // of the hero
    GameMode mode = GameMode::Adventure;
    int level = 0;           // chapter
    std::int64_t time = 0;   // seconds since 1970
    std::int64_t value = 0;  // of the caller
    int done = 0;            // 1: it has been celebrated
};

// What the player has done in a chapter, which is called a level here. Each of the three chapter modes has its own records.
struct LevelRecord : RegistryRecord<LevelRow> {
    enum State { Locked, Seen, NotAvailable, Completed, Unlocked };  // saved as numbers. Seen: open, and no longer new

    int state = Locked;
    std::vector<ConfigRegistryEntry> entries;

    bool IsOpen() const { return state == Seen || state == Unlocked; }
};
struct Mode2LevelRecord : LevelRecord {};
struct Mode3LevelRecord : LevelRecord {};

// A point on the way through the chapters that pays a reward. Ids run from 1 without a gap.
struct MilestoneRow : ConfigRow {
    int level = 0;  // chapter
    int stage = 0;  // room
    Rewards rewardsMode0, rewardsMode2, rewardsMode3;

    const Rewards& GetRewards(GameMode mode) const {
        return mode == GameMode::Hard ? rewardsMode2 : mode == GameMode::Heroic ? rewardsMode3 : rewardsMode0;
    }
};
struct MilestoneRecord : RegistryRecord<MilestoneRow> {
    enum State { Unreached, Claimed, Reached };  // saved as numbers
    int state = Unreached;
};
struct Mode2MilestoneRecord : MilestoneRecord {};
struct Mode3MilestoneRecord : MilestoneRecord {};

// Every finished chapter has a slot, where somebody can be sent to gather.
struct TimedSlotRow : ConfigRow {
    struct DropGroup : WeightedEntry {
        int id = 0;
    };
    // Ranges are {from, up to but not including}.
    std::vector<DropGroup> dropGroups;
    std::vector<int> dropCountRange, equipTypeCountRange, item8Range, coinRange;  // gear, materials, dice, coins
    int durationMinutes = 0;
};
struct TimedSlotRecord : RegistryRecord<TimedSlotRow> {
    enum State { Locked, Idle, Running, Ready };  // saved as numbers
    int state = Locked;
    int assignedId = 0;  // who gathers; 0: nobody
    int collected = 0;   // 1: nothing waits here
};

// The farthest room of a mode.
struct BestProgressRecord {
    int level = 0;  // chapter
    int stage = 0;  // room
};
