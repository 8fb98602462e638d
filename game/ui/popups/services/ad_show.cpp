#include "game/ui/popups/services/ad_show.h"
#include "engine/base/clock.h"
#include "game/save/saved_value.h"

#include <algorithm>

static SavedValue<int> ShowsSeen() { return SavedValue<int>("shows_seen"); }

void AdShow::Begin(float seconds, bool withPrize) {
    const auto& rows = DataTable<ShowRow>::get_Rows();
    const int seen = ShowsSeen(), count = static_cast<int>(rows.Count());
    ShowsSeen() = seen + 1;
    number = seen % std::max(count, 1) + 1;
    if (const ShowRow* row = DataTable<ShowRow>::Get(std::to_string(number))) figure = row->figure;
    length = left = seconds;
    hasPrize = withPrize;
}

void AdShow::Refresh() {
    left = std::max(0.0f, left - Service<Clock>().unscaledDelta);
    share = left / length;
    isWatched = left == 0;
    isOver |= isWatched;
}
