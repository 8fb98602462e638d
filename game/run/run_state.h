#pragma once

#include "game/run/heroes_and_modes.h"

#include <vector>

// How far a run has come, from room to room. Whatever stands here is saved with the run.
struct RunState {
    Mode mode = Mode::Adventure;
    int chapterId = 1;
    int level = -1;             // number of the room in the run, from 0; -1 before the first
    int roomId = 0;             // its row in tables/rooms.json
    bool roomFinished = false;  // nobody is left to fight, and the gate opens
    std::vector<int> offers;    // ids of the room modifiers in force

    // What the run has drawn so far, so that it does not come again too soon.
    std::vector<int> visitedRooms, recentBosses;
    std::vector<int> chapterSequence;  // of endless play

    int runValue = 0;                           // what special rooms have added to the hero's health
    int itemDropCount = 0, equipDropCount = 0;  // in this run
};
