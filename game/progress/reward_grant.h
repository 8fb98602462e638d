#pragma once

#include "game/progress/gear/equip_spec.h"
#include "game/progress/rewards.h"

#include <functional>

// Gives every entry of a list to the player, once, in order, and returns what he got: bundles are opened, and each
// piece of gear is an entry of its own, with the piece beside it. Screens only show that. What no panel shows may fly to
// its counters.
Rewards GrantRewards(const Rewards& rewards, bool showEffect = false);
Rewards GrantGear(const std::vector<EquipSpec>& pieces);  // the same, a piece for each
bool HasRoomFor(const Rewards& rewards);                  // neither purse nor bag is too full

// Notes that a gift is taken, and only then gives it, so that an end of the game in between gives nothing twice. Newer data
// may promise what only a newer program can read: then nothing happens, and the whole gift waits for that.
Rewards TakeGift(const Rewards& gift, const std::function<void()>& note, bool showEffect = false);

struct Product {
    RewardEntry price = {};  // coins, gems or items; none: a gift
    Rewards contents = {};
};
// Takes the payment, gives what the product holds and returns that; none, and nothing happens, when the player has too
// little, or has a part of it for good already, or when a table misspells one. With debugMode nobody pays.
std::optional<Rewards> BuyProduct(const Product& product);

bool IsOwned(const RewardEntry& reward);  // a skill, hero or privilege that the player has for good already
int HeroOf(const RewardEntry& reward);    // that this privilege unlocks; 0: none
