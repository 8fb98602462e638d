#include "game/data/player/counter_store.h"
#include "game/save/keyed_value.h"

#include <limits>

// A count stops at the largest number that can be read again.
static void Raise(int& count, std::int64_t n) {
    constexpr int most = std::numeric_limits<int>::max() / 2;
    count = static_cast<int>(std::clamp<std::int64_t>(count + n, -most, most));
}

void CounterStore::Add(OrderedMap<std::string, int>& today, OrderedMap<std::string, int>& ahead) {
    for (const auto& [key, count] : ahead) Raise(today[key], count);
}

int CounterStore::Get(const std::string& key) {
    return Shortcuts::GetOrDefault(Service<CounterStore>().counts.Today().Value(), key);
}

void CounterStore::Add(const std::string& key, std::int64_t n) {
    if (n == 0) return;
    Table& counts = Service<CounterStore>().counts.Today();
    Raise(counts.Value()[key], n);
    counts.Save();
}

void CounterStore::ResetToday(const std::string& key) { Add(key, -Get(key)); }

int* CounterStore::FindDay(Table& days, const std::string& key) {
    int* day = days.Value().Find(key);
    if (day && TrustedClock::Mend(*day)) days.Save();
    return day;
}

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
    const int* last = FindDay(Service<CounterStore>().lastDayByKey, key);
    return last && *last >= TrustedClock::TodayIndex() ? 0 : DaysRecorded(key) + 1;
}

int CounterStore::DaysRecorded(const std::string& key) {
    return Shortcuts::GetOrDefault(Service<CounterStore>().daysRecordedByKey.Value(), key);
}

int CounterStore::DaysSinceFirst(const std::string& key) {
    const int* first = FindDay(Service<CounterStore>().firstDayByKey, key);
    return first ? std::max(0, TrustedClock::TodayIndex() - *first + 1) : 0;
}

int CounterStore::MsUntilNextDay() {
    return static_cast<int>(TrustedClock::dayMs - TrustedClock::LocalMs() % TrustedClock::dayMs);
}
