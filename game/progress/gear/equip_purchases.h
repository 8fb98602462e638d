#pragma once

#include "game/progress/gear/equip_data.h"

// What the player buys for gear, whole: check, pay, count, act, and give back what was in the pieces that go.
// Nothing happens unless the answer is Done. Locked pieces never go. Pieces are taken before they are paid for, so that
// an end of the game in between doubles nothing.
enum class Purchase { Done, AtLimit, NotPossible, NoCoins, NoMaterial, NoGems };

struct LevelPrice {
    std::int64_t coins = 0;
    int materials = 0;
};
LevelPrice GetLevelPrice(const EquipItem& item);  // of its next level
bool CanBuyLevel(const EquipItem& item);
bool CanAddStar(const EquipItem& item);  // there are enough equal pieces, if not coins
bool CanImproveWorn(EquipSlot slot);     // by a level or a star

Purchase BuyLevel(EquipItem& item);
Purchase BuyReroll(EquipItem& item, std::size_t affix);

struct StarBought {
    Purchase answer = Purchase::Done;
    Rewards refunds = {};
};
StarBought BuyStar(EquipItem& item, const EquipData::Items& consumed);  // equal ones, as many as the star takes

// Gems for the next tier of a piece of the best quality: dearer with each star. Both are the same without a sale.
struct TierPrice {
    std::int64_t full = 0, now = 0;
};
TierPrice GetTierPrice(const EquipItem& item);
// Gear can always rise, unless the server sets a time for it.
struct TierEvent {
    bool isOn = true;
    std::int64_t secondsLeft = 0;  // 0: it has no end
};
TierEvent GetTierEvent();
Purchase BuyTier(EquipItem& item);  // also of a locked one

struct Merged {
    EquipData::Items made;
    Rewards refunds;
};
// Each has three equal pieces, of which the first lives on. Whatever is no such set is left out.
Merged MergeSets(const std::vector<EquipData::Items>& sets);

Rewards SalvageItems(const EquipData::Items& items);  // locked ones stay; with a full bag all do
