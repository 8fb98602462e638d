#pragma once

#include "game/save/saved_value.h"

// Counts what happens on the player's day, for tasks and offers, and on how many days something happened at all:
//     CounterStore::Add(SaveKeys::extraSpins, 1);
//     if (CounterStore::RecordDay(Counters::signIn)) Give(CounterStore::DaysRecorded(Counters::signIn));
// Every change is saved at once. A day is one of the trusted clock.
class CounterStore {
public:
    static int Get(const std::string& key);  // of today
    static void Add(const std::string& key, int n);
    static void ResetToday(const std::string& key);

    static bool RecordDay(const std::string& key);    // false when today is recorded already
    static int NextDayIndex(const std::string& key);  // the number that today would get; 0 when it has one
    static int DaysRecorded(const std::string& key);
    static int DaysSinceFirst(const std::string& key);  // the first recorded day is 1

    // Each day has values of its own, by keys like "counters_20454". These are not of the last seven: dates can be wrong for
    // a while, and the right days count again.
    static std::set<std::string> OldDays(const std::string& key);
    static constexpr auto dayKey = "counters_";

    static int MsUntilNextDay();
    static int SecondsUntilNextDay() { return MsUntilNextDay() / 1000; }

private:
    using Table = SavedDictionary<std::string, int>;

    static CounterStore& Today();  // with the counts of this day

    Table firstDayByKey{"counter_first_days"};
    Table lastDayByKey{"counter_last_days"};
    Table daysRecordedByKey{"counter_days"};
    std::optional<Table> todayCounts;
    int currentDay = 0;
};
