#pragma once

#include "game/progress/equip_data.h"

// What the player buys for gear, whole: check, pay, count, act, and give back what was in the pieces that go.
// Nothing happens unless the answer is Done.
enum class Purchase { Done, AtLimit, NotPossible, NoCoins, NoMaterial };

struct LevelPrice {
    std::int64_t coins = 0;
    int materials = 0;
};
LevelPrice GetLevelPrice(const EquipItem& item);  // of its next level

Purchase BuyLevel(EquipItem& item);
Purchase BuyReroll(EquipItem& item, std::size_t affix);
Purchase BuyStar(EquipItem& item,
                 const EquipData::Items& consumed);  // unlocked ones like it, as many as the star takes
struct Merged {
    EquipData::Items made;
    Rewards refunds;
};
Merged MergeSets(const std::vector<EquipData::Items>& sets);  // of three; those that do not fit are left out
Rewards SalvageItems(const EquipData::Items& items);          // locked ones stay
