#pragma once

#include "game/data/tables/data_table.h"
#include "game/progress/item_ids.h"

// What gems are turned into when something is missing: coins and dice, or energy.

struct ExchangeRow : ConfigRow {  // tables/exchange_offers.json
    ItemIds::Item item = ItemIds::None;
    int amount = 0;
    int gems = 0;
    std::string picture;
};
bool ExchangeGems(int offer);

struct RefillRow : ConfigRow {  // tables/refills.json
    int energy = 0;
    int gems = 0, moreGems = 0;  // it costs; and each further one of a day
    int perDay = 0;              // 0: any number
    std::string videoOffer;      // that brings it, instead of gems: tables/video_offers.json
};
int GetRefillPrice(const RefillRow& refill);
int CountRefillsLeft(const RefillRow& refill);  // today
bool RefillEnergy(const RefillRow& refill);     // whoever offers one for a video has shown that
