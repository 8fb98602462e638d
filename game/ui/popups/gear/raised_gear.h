#pragma once

#include "game/ui/popups/gear/gear_tile.h"

#include <functional>

// How every merge, star and tier ends: the piece as it is now, and above it what came back for those that were used up.
void ShowRaisedGear(EquipItem& piece, const char* news, const Rewards& refunds);
void TellAboveGear(const char* news);  // covers no line of its card

void ShowRefunds(const Rewards& refunds);  // if there are any

// The first piece of a set lives on with its level; the others are used up. Their levels are paid back in part, dice are not.
// So a merge asks first when it would take dice, a piece that is worn, or a higher level than the one that stays.
bool IsHarmless(const EquipData::Items& set);
void MergeKnowingly(const std::vector<EquipData::Items>& sets, std::function<void()> merge);

// A piece before it is raised: its lines tell what they are, and what they will be.
GearTile CardWithNext(EquipItem& piece, const std::vector<RewardStat>& next);
