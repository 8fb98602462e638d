#include "game/progress/prices.h"

#include <algorithm>
#include <stdexcept>

int GetPrice(const std::string& what, int amount) {
    const PriceRow* row = DataTable<PriceRow>::Get(what);
    if (!row) throw std::out_of_range("tables/prices.json has no " + what);  // nothing is given away by mistake
    const int price = std::max(row->count + amount / std::max(row->per, 1) * row->more, 0);  // else nobody could pay it
    return row->most > 0 ? std::min(price, row->most) : price;
}
