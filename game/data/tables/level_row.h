#pragma once

#include "game/data/tables/data_table.h"

// A chapter. Their ids run from 1 without a gap.
struct LevelRow : ConfigRow {
    static constexpr int needed = 1;

    int stageCount = 50;  // the last room; whoever clears it has finished the chapter
    int open = 1;         // 0: not playable yet
    std::string theme;    // of its rooms: a file below assets/rooms; none: that of each map

    // For those who play it. Lists have one entry for each GameMode.
    int roomExperience = 0;         // for clearing a room
    std::vector<int> statusDamage;  // what poison, fire, frost and lightning hurt before their factors
    float itemDropChance = 0;       // for an item, for gear, and so on, when a monster dies
    float roomClearChance = 0;      // for an item, for gear, and so on, when a boss room is cleared
    std::vector<int> capsKind4, capsKind5, capsKind6, capsKind7;  // the most drops of that DropKind in a run
    std::vector<int> meeples;  // for each hero who finishes it without gear and upgrades
};
