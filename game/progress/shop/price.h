#pragma once

#include "game/progress/item_ids.h"

#include <cstdint>
#include <string>

std::int64_t Balance(int item);  // of anything in ItemIds: coins, gems, energy, oil ...

// What something costs, as prefabs/ui/price_button.json shows it: an icon and a number, red when the player has less. Ask
// for it anew in every Refresh.
struct Price {
    std::string icon;
    std::int64_t count = 0;
    bool isDear = false;  // the player has less
    std::int64_t owned = 0;

    static Price Of(int item, std::int64_t count);
};
