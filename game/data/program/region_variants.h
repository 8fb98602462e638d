#pragma once

#include "engine/base/ordered_map.h"
#include "engine/base/services.h"

#include <string>

// Some tables and texts are different in some countries. assets/regions.txt names the countries of each region, and
// tables/china/products.json stands in for tables/products.json there.
class RegionVariants {
public:
    void Reload();

    // The same path below the player's region; unchanged where there is none.
    static std::string InsertVariant(const std::string& path);

private:
    OrderedMap<std::string, std::string> regionByCountry;
};
