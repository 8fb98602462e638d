#pragma once

#include "engine/base/random.h"
#include "engine/base/services.h"

#include <algorithm>
#include <optional>
#include <vector>

// What can be drawn by weight derives from it. Weight 0 is never drawn.
struct WeightedEntry {
    int weight = 0;
};

struct RandomUtil {
    static int WeightedIndex(const std::vector<int>& weights) {  // -1 when none is above 0
        int total = 0;
        for (const int each : weights) total += std::max(each, 0);
        int roll = Service<Random>().Range(0, total);
        for (std::size_t i = 0; i < weights.size(); ++i)
            if ((roll -= std::max(weights[i], 0)) < 0) return static_cast<int>(i);
        return -1;
    }
    template <class Entry>
    static const Entry* WeightedChoice(const std::vector<Entry>& entries) {  // null when nothing has weight
        std::vector<int> weights;
        for (const Entry& each : entries) weights.push_back(each.weight);
        const int chosen = WeightedIndex(weights);
        return chosen < 0 ? nullptr : &entries[chosen];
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
    static std::vector<T> TakeSome(std::vector<T> items, int count) {  // each once; all when there are no more
        std::vector<T> taken;
        while (count-- > 0 && !items.empty()) {
            const auto next = items.begin() + Service<Random>().Range(0, static_cast<int>(items.size()));
            taken.push_back(*next);
            items.erase(next);
        }
        return taken;
    }
    template <class T>
    static T RandomElement(const std::vector<T>& items) {  // a default one when there are none
        return items.empty() ? T() : Service<Random>().Pick(items);
    }
};
