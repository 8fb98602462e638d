#pragma once

#include "game/data/data_table.h"

// A chapter. Their ids run from 1 without a gap.
struct LevelRow : ConfigRow {
    int stageCount = 50;  // the last room; who clears it has finished the chapter
    int open = 1;         // 0: not playable yet
};

// A point on the way through the chapters that pays a reward. Ids run from 1 without a gap.
struct MilestoneRow : ConfigRow {
    int level = 0;
    int stage = 0;
};
