#pragma once

#include "game/data/tables/data_table.h"
#include "game/ui/shows.h"

// What one can learn while one waits for a prize: tables/shows.json. They take turns.
struct ShowRow : ConfigRow {
    std::string figure;
};

// An ad that fills the screen, and has a world of its own: see SideWorld. At its end it closes by itself; whoever closes it
// earlier goes without the prize.
class AdShow : public Screen {
public:
    int number = 1;  // of the row
    std::string figure = "squire";
    float length = 12, left = 12;  // seconds
    float share = 1;               // of them, still to come
    bool hasPrize = true;
    bool isOver = false, isWatched = false;

    void Begin(float seconds, bool withPrize);  // with whoever's turn it is
    void Close() { isOver = true; }

    void Refresh() override;
};
