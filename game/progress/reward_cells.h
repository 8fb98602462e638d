#pragma once

#include "game/progress/equip_rows.h"

// What every screen shows of a reward.
struct RewardCell {
    std::string icon, name;
    int count = 0;
};
std::vector<RewardCell> CellsOf(const Rewards& rewards);
