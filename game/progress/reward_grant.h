#pragma once

#include "game/progress/equip_rows.h"

// Gives every entry of a list to the player, once, in order. Gear entries then carry the id of the last piece that was
// made for them, so that a screen can show it.
void GrantRewards(Rewards& rewards);

int PlayerItem(RewardItem item);  // its number in ItemIds; 0: there is no such item
