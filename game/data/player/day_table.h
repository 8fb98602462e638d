#pragma once

#include "game/framework/trusted_clock.h"

#include <fmt/format.h>

#include <optional>

// A saved map, of which each of the player's days has its own:
//     DayTable<std::string, int> counts{"counters", add};
//     counts.Today().Value()["video"] += 2;
//     counts.Today().Save();
template <class K, class V>
class DayTable {
public:
    using Map = OrderedMap<K, V>;
    using Table = SavedDictionary<K, V>;

    // What was done while the date was ahead was done today: `take` adds it.
    DayTable(std::string name, void (*take)(Map& today, Map& ahead)) : prefix(std::move(name) + '_'), take(take) {}

    Table& Today() {
        const int today = TrustedClock::TodayIndex();
        if (std::exchange(day, today) != today) Open(today);
        return *table;
    }

private:
    void Open(int today) {
        constexpr std::size_t kept = 7;  // the date may come back to one of them
        table.emplace(fmt::format("{}{}", prefix, today));
        std::vector<std::string> days = SaveStore::GetKeysFrom(prefix);
        const auto isAhead = [&](const std::string& key) { return std::atoi(&key[prefix.size()]) > today + 1; };
        for (; !days.empty() && isAhead(days.back()); days.pop_back()) {
            take(table->Value(), Table(days.back()).Value());
            table->Save();
            SaveStore::Delete(days.back());
        }
        for (std::size_t i = 0; i + kept < days.size(); ++i) SaveStore::Delete(days[i]);
    }

    const std::string prefix;
    void (*const take)(Map& today, Map& ahead);
    std::optional<Table> table;
    int day = -1;
};
