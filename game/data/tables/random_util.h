#pragma once

#include "engine/base/random.h"

#include <optional>
#include <vector>

// What can be drawn by weight derives from it. Weight 0 is never drawn.
struct WeightedEntry {
    int weight = 0;
};

struct RandomUtil {
    template <class Entry>
    static const Entry* WeightedChoice(const std::vector<Entry>& entries) {  // null when nothing has weight
        int total = 0;
        for (const Entry& each : entries) total += each.weight;
        int roll = Service<Random>().Range(0, total);
        for (const Entry& each : entries)
            if ((roll -= each.weight) < 0) return &each;
        return nullptr;
    }
    template <class Entry>
    static std::optional<Entry> TakeWeightedChoice(std::vector<Entry>& entries) {  // out of the list
        const Entry* chosen = WeightedChoice(entries);
        if (!chosen) return {};
        std::optional<Entry> taken = *chosen;
        entries.erase(entries.begin() + (chosen - entries.data()));
        return taken;
    }

    template <class T>
    static T RandomElement(const std::vector<T>& items) {  // a default one when there are none
        return items.empty() ? T() : items[Service<Random>().Range(0, static_cast<int>(items.size()))];
    }
};
