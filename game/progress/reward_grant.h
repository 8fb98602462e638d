#pragma once

#include "game/progress/equip_rows.h"

// Gives every entry of a list to the player, once, in order. Gear entries then carry the id of the last piece that was
// made for them, so that a screen can show it.
void GrantRewards(Rewards& rewards);

int PlayerItem(int number);  // rewards number items in their own way; 0: it is none
