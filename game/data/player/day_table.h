#pragma once

#include "game/framework/trusted_clock.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

enum class OldDays { Go, Stay };

// A saved map, of which each of the player's days has its own:
//     DayTable<std::string, int> counts{"counters", add};
//     counts.Today().Value()["video"] += 2;
//     counts.Today().Save();
template <class K, class V>
class DayTable {
public:
    using Map = OrderedMap<K, V>;
    using Table = SavedDictionary<K, V>;

    // Some of what was done while the date was ahead was done today: `take` adds it.
    DayTable(std::string name, void (*take)(Map& today, Map& ahead), OldDays oldDays = OldDays::Go)
        : prefix(std::move(name) + '_'),
          take(take),
          oldDays(oldDays) {}

    Table& Today() {
        const int today = TrustedClock::TodayIndex();
        if (std::exchange(day, today) != today) Open(today);
        return *table;
    }

    // Of old days, in the save. The date may come back to one of the last week.
    std::vector<std::string> OldKeys() const {
        constexpr std::size_t week = 7;
        std::vector<std::string> days = SaveStore::GetKeysFrom(prefix);
        days.resize(days.size() - std::min(week, days.size()));
        return days;
    }

private:
    void Open(int today) {
        table.emplace(fmt::format("{}{}", prefix, today));
        std::vector<std::string> days = SaveStore::GetKeysFrom(prefix);
        for (; !days.empty(); days.pop_back()) {
            int each = std::atoi(&days.back()[prefix.size()]);
            if (!TrustedClock::Mend(each)) break;
            if (each == today) take(table->Value(), Table(days.back()).Value()), table->Save();
            SaveStore::Delete(days.back());
        }
        if (oldDays == OldDays::Go) std::ranges::for_each(OldKeys(), SaveStore::Delete);
    }

    const std::string prefix;
    void (*const take)(Map& today, Map& ahead);
    const OldDays oldDays;
    std::optional<Table> table;
    int day = -1;
};
