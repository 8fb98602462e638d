#include "game/progress/day_counter_keys.h"
#include "engine/base/type.h"
#include "game/data/player/counter_store.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/services/ads/remote_config.h"

#include <limits>
#include <map>

static std::string Key(Counter counter) {
    for (const auto& [name, number] : TypeOf<Counter>().members)
        if (number == static_cast<std::int64_t>(counter)) return std::string(name);
    throw std::logic_error("this counter has no name in types.cpp");
}

namespace {
// Counts of all time, each read from the save only once, since every monster that falls counts.
struct CounterTotals {
    std::map<Counter, SavedValue<std::int64_t>> all;
};
}

static SavedValue<std::int64_t>& Total(Counter counter) {
    const auto [total, isNew] = OnDemand<CounterTotals>().all.try_emplace(counter, "total_" + Key(counter));
    if (isNew) total->second.Value() = std::max<std::int64_t>(total->second, 0);  // a damaged one counts again, too
    return total->second;
}

static int Clamped(std::int64_t total) {
    return static_cast<int>(std::min<std::int64_t>(total, std::numeric_limits<int>::max()));
}

int DayCounterKeys::Add(Counter counter, std::int64_t n) {
    if (n == 0) return GetTotal(counter);
    CounterStore::Add(Key(counter), n);
    auto& total = Total(counter);
    total = total + n;
    CloudSaveManager::CheckAchievements(counter, static_cast<float>(total));
    return Clamped(total);
}

int DayCounterKeys::GetToday(Counter counter) { return CounterStore::Get(Key(counter)); }

int DayCounterKeys::GetTotal(Counter counter) { return Clamped(Total(counter)); }

void DayCounterKeys::GiveAdsBonus() {
    SavedValue<bool> hasBonus("ads_bonus_given");
    if (!RemoteConfig::get_AdsRemoved() || hasBonus) return;
    hasBonus = true;
    auto& total = Total(Counter::AdsWatched);
    total = total + 100;
}
