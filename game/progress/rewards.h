#pragma once

#include "engine/base/value.h"
#include "game/data/tables/random_util.h"
#include "game/progress/item_ids.h"

// What a reward gives, and what its id says.
enum class RewardKind {
    None,
    Equipment,  // EquipRow
    Item,       // ItemIds
    Coins,
    Gems,
    Special,        // 1001 to 1005: the special skill of each hero
    EquipmentCode,  // gear as three digits: tier - 1, quality - 1 and type
    Privilege = 9,  // 111 to 116: a hero, a month of gifts, no more ads; from 121 a bundle of gear
    Chest,          // 1 to 4: what it brings to whoever does not pay for it
};

struct EquipItem;

struct RewardEntry : WeightedEntry {
    RewardKind kind = RewardKind::None;
    int id = 0;
    int count = 0;
    Ref<EquipItem> piece = {};  // that was given for it

    static RewardEntry Of(int item, int count);  // anything in ItemIds
};
using Rewards = std::vector<RewardEntry>;

struct GivenPiece {  // only saves know it
    int piece = 0;   // its id
};

// As tables write it: { "kind": "Item", "id": "Energy", "count": 20 }
struct WrittenReward : WeightedEntry, GivenPiece {
    RewardKind kind = RewardKind::None;
    std::string id = "0";  // of an item, its name
    int count = 0;
};
int ChestOf(const Value& id);  // 1 to 4; throws when there is no such chest
void Read(const Value& from, RewardEntry& to, const Place& at);
void Write(Json& to, const RewardEntry& from);
