#pragma once

#include "game/data/player/day_table.h"

// Counts what happens on the player's day, for tasks and offers, and on how many days something happened at all:
//     CounterStore::Add(SaveKeys::extraSpins, 1);
//     if (CounterStore::RecordDay(Counters::signIn)) Give(CounterStore::DaysRecorded(Counters::signIn));
// Every change is saved at once. A day is one of the trusted clock.
class CounterStore {
public:
    static int Get(const std::string& key);  // of today
    static void Add(const std::string& key, std::int64_t n);
    static void ResetToday(const std::string& key);

    static bool RecordDay(const std::string& key);    // false when today is recorded already
    static int NextDayIndex(const std::string& key);  // the number that today would get; 0 when it has one
    static int DaysRecorded(const std::string& key);
    static int DaysSinceFirst(const std::string& key);  // the first recorded day is 1

    // Counts of old days stay in the save, under these keys.
    static std::vector<std::string> OldKeys() { return Service<CounterStore>().counts.OldKeys(); }

    static int MsUntilNextDay();
    static int SecondsUntilNextDay() { return MsUntilNextDay() / 1000; }

private:
    using Table = SavedDictionary<std::string, int>;

    static void Add(OrderedMap<std::string, int>& today, OrderedMap<std::string, int>& ahead);
    static int* FindDay(Table& days, const std::string& key);

    Table firstDayByKey{"counter_first_days"};
    Table lastDayByKey{"counter_last_days"};
    Table daysRecordedByKey{"counter_days"};
    DayTable<std::string, int> counts{"counters", Add, OldDays::Stay};
};
