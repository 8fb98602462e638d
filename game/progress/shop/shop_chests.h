#pragma once

#include "game/progress/gear/equip_rows.h"

#include <optional>

// The chests of the shop, whole: three are free from time to time, and all but the first can be had for gems. What
// comes back is what was in them.
enum class ChestKind { Oak = 1, Plum, Royal, TenRoyal };  // the ids of ChestRow

struct FreeChestRow : ConfigRow {  // tables/free_chests.json, by the ids of ChestRow
    static constexpr int needed = 3;

    int wait = 0;       // seconds from one time to the next
    int firstWait = 0;  // once the player first sees it
    int perDay = 0;     // 0: as often as it is ready
};

int GetChestPrice(ChestKind kind);  // gems
int GetChestWait(ChestKind kind);   // seconds until it is ready; 0: now, for a RewardVideoOffer
bool IsAnyChestReady();
int FreeOpensLeft(ChestKind kind);                 // today
Rewards GrantFreeOpen(ChestKind kind);             // none while it has to wait
std::optional<Rewards> OpenChest(ChestKind kind);  // for gems
void CountChests(ChestKind kind, int number);      // for tasks: one that comes as a gift is opened, too

void BeginChestTimers();  // once, when the player first sees the better chests: they are free in some minutes
