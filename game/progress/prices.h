#pragma once

#include "game/data/tables/data_table.h"

// What runs cost, and what helps in them. Goods have their prices in tables of their own.
struct PriceRow : ConfigRow {  // tables/prices.json
    int count = 0;
    int more = 0, per = 1;  // for every `per` rooms, runs or minutes, as stands below
    int most = 0;           // 0: any
};

namespace Prices {
constexpr auto run = "run_energy", hardRun = "hard_run_energy";
constexpr auto endlessRun = "endless_run_gems";  // by those that the player has bought today
constexpr auto revival = "revival_gems";
constexpr auto endlessRevival = "endless_revival_gems";                 // by rooms
constexpr auto stranger = "stranger_gems";                              // a skill in his chest
constexpr auto doubleChest = "double_chest_gems";                       // that of the last boss
constexpr auto jumpForCoins = "jump_coins", jumpForGems = "jump_gems";  // by rooms that are left out
constexpr auto callBack = "call_back_gems";                             // a gatherer, by minutes
}

int GetPrice(const std::string& what, int amount = 0);
