#pragma once

#include "game/ui/popups/gear/gear_tile.h"

#include <functional>

// How every merge, star and tier ends: the piece as it is now, and above it what came back for those that were used up.
void ShowRaisedGear(EquipItem& piece, const char* news, const Rewards& refunds);
void TellAboveGear(const char* news);  // covers no line of its card

void ShowRefunds(const Rewards& refunds);  // if there are any

// A merge pays for the levels of the pieces that it uses up, but not for the dice, so it asks before any are lost.
bool LosesDice(const EquipData::Items& set);
void MergeKnowingly(const std::vector<EquipData::Items>& sets, std::function<void()> merge);

// A piece before it is raised: its lines tell what they are, and what they will be.
GearTile CardWithNext(EquipItem& piece, const std::vector<RewardStat>& next);
