#pragma once

#include "game/data/tables/data_table.h"

struct SamplingRow : ConfigRow {
    int percent = 100;
};

// Whether this player belongs to the sample whose play is measured more closely. Drawn once, by country, and kept.
struct SampleFlag {
    static void Prepare();
    static bool get_Value();
};
