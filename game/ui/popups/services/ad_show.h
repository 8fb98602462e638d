#pragma once

#include "game/data/tables/data_table.h"
#include "game/ui/shows.h"

// What one can learn while one waits for a prize: tables/shows.json. They take turns.
struct ShowRow : ConfigRow {
    std::string figure;  // who acts it, in prefabs/ui/services/acts
};
int NextShow();  // whose turn it is, by the number of his row

// An ad that fills the screen, and has a world of its own: see SideWorld. At its end it closes by itself; whoever closes it
// earlier goes without the prize.
class AdShow : public Screen {
public:
    int number = 1;    // of the row
    int seconds = 12;  // until it ends
    float share = 1;   // of its length that is left: 0 to 1
    bool hasPrize = true;
    bool isOver = false, isWatched = false;

    void Begin(float newLength, bool withPrize);  // in seconds; with whoever's turn it is
    void Close() { isOver = true; }
    void PlaySound(const std::string& sound);  // for its clips

    void Refresh() override;

private:
    float length = 12, left = 12;       // seconds
    std::vector<std::string> pictures;  // still to be photographed, while the stage is dark
};
