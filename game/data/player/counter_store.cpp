#include "game/data/player/counter_store.h"
#include "game/framework/trusted_clock.h"
#include "game/save/keyed_value.h"

#include <fmt/format.h>

CounterStore& CounterStore::Today() {
    CounterStore& store = Service<CounterStore>();
    const int today = TrustedClock::TodayIndex();
    if (!store.todayCounts || store.currentDay != today) store.todayCounts.emplace(fmt::format("{}{}", dayKey, today));
    store.currentDay = today;
    return store;
}

int CounterStore::Get(const std::string& key) { return Shortcuts::GetOrDefault(Today().todayCounts->Value(), key); }

void CounterStore::Add(const std::string& key, int n) {
    if (n == 0) return;
    Table& counts = *Today().todayCounts;
    counts.Value()[key] += n;
    counts.Save();
}

void CounterStore::ResetToday(const std::string& key) { Add(key, -Get(key)); }

bool CounterStore::RecordDay(const std::string& key) {
    CounterStore& store = Service<CounterStore>();
    const int today = TrustedClock::TodayIndex();
    if (Shortcuts::TryAdd(store.firstDayByKey.Value(), key, today)) store.firstDayByKey.Save();
    if (NextDayIndex(key) == 0) return false;
    store.lastDayByKey.Value()[key] = today;
    ++store.daysRecordedByKey.Value()[key];
    store.lastDayByKey.Save();
    store.daysRecordedByKey.Save();
    return true;
}

int CounterStore::NextDayIndex(const std::string& key) {
    const int* last = Service<CounterStore>().lastDayByKey.Value().Find(key);
    return last && *last >= TrustedClock::TodayIndex() ? 0 : DaysRecorded(key) + 1;
}

int CounterStore::DaysRecorded(const std::string& key) {
    return Shortcuts::GetOrDefault(Service<CounterStore>().daysRecordedByKey.Value(), key);
}

int CounterStore::DaysSinceFirst(const std::string& key) {
    const int* first = Service<CounterStore>().firstDayByKey.Value().Find(key);
    return first ? std::max(0, TrustedClock::TodayIndex() - *first + 1) : 0;
}

std::set<std::string> CounterStore::OldDays(const std::string& key) {
    static constexpr std::size_t kept = 7;
    const std::vector<std::string> days = SaveStore::GetKeysFrom(key);
    return {days.begin(), days.end() - std::min(kept, days.size())};
}

int CounterStore::MsUntilNextDay() {
    return static_cast<int>(TrustedClock::dayMs - TrustedClock::LocalMs() % TrustedClock::dayMs);
}
