#pragma once

#include "game/data/data_table.h"

// A level inside a run: tables/run_levels.json, ids 1 to 11.
struct LevelUpRow : ConfigRow {
    int expNeeded = 0;
};
