#pragma once

#include "game/ui/popups/gear/gear_tile.h"

// Where pieces wait until they are used up: a tile for each slot; that of an empty one has no piece.
using GearSlots = std::vector<ListItemView>;

void PutIn(GearSlots& slots, const ListItemView& tile);  // into the first free one
int CountFilled(const GearSlots& slots);
bool Contains(const GearSlots& slots, const ListItemView& tile);
