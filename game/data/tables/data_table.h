#pragma once

#include "engine/base/ordered_map.h"
#include "engine/base/type.h"

#include <deque>
#include <memory>
#include <string>
#include <vector>

// One cell on its way into a row.
struct FieldDescriptor {
    const std::string& name;  // of the column, and of the row's field
    const Value& value;       // cell.value.As<int>()
    bool isRowEnd = false;    // the one call after a row's last cell; it has neither name nor value
};

// What all rows of all tables have.
struct ConfigRow {
    int id = 0;       // the row's key; 0 in a table that is keyed by text
    std::string key;  // as it stands in the table

    // The game counts on rows 1 to this one, so they are always there: see DataTable. Row types may have their own.
    static constexpr int needed = 0;

    virtual ~ConfigRow() = default;
    // Here a row can read a cell in its own way (true: it has), and derive one field from others at the row's end.
    virtual bool ParseField(const FieldDescriptor&) { return false; }
};

// A table as it is kept, whatever its rows are. Rows stay where they are, even when it is loaded anew.
struct TableRows {
    std::string file = "a table that nobody has loaded";
    OrderedMap<int, ConfigRow*> byId;
    OrderedMap<std::string, ConfigRow*> byKey;
    std::vector<std::unique_ptr<ConfigRow>> made;  // all that ever were
};

// What it has to know of them.
struct RowKind {
    const Type& type;
    int needed;
    std::unique_ptr<ConfigRow> (*make)();
    void (*copy)(const ConfigRow& from, ConfigRow& to);
};

// All tables of a game. This does the work for DataTable, so that only little is compiled for each type of row.
class Tables {
public:
    static int NextNumber();
    static TableRows& Get(int number);
    static bool Load(TableRows& table, const RowKind& kind, const std::string& name, bool keyedByText);
    static void LogMissing(const TableRows& table, int id);

private:
    std::deque<TableRows> all;  // by their numbers
};

// The rows of a table in its order, each with its key.
template <class Key, class TRow>
class RowList {
public:
    explicit RowList(const OrderedMap<Key, ConfigRow*>& rows) : rows(rows) {}

    struct Iterator {
        using value_type = std::pair<Key, const TRow&>;
        using difference_type = std::ptrdiff_t;

        value_type operator*() const { return {place->first, static_cast<const TRow&>(*place->second)}; }
        Iterator& operator++() {
            ++place;
            return *this;
        }
        void operator++(int) { ++place; }
        bool operator==(const Iterator&) const = default;

        decltype(std::declval<const OrderedMap<Key, ConfigRow*>&>().begin()) place;
    };
    Iterator begin() const { return {rows.begin()}; }
    Iterator end() const { return {rows.end()}; }
    std::size_t Count() const { return rows.Count(); }

private:
    const OrderedMap<Key, ConfigRow*>& rows;
};

// A table of the game's data, one for each type of row:
//     struct LevelRow : ConfigRow { int stageCount = 0; };
//     types.Add<LevelRow>().Fields<&LevelRow::stageCount>();        in the room's types.cpp
//     { "1": { "stageCount": 50 }, "2": { "stageCount": 50 } }      in assets/tables/levels.json
//     DataTable<LevelRow>::Load("levels");                          once, by its owner
//     DataTable<LevelRow>::Get(1)->stageCount
// As in prefabs, a row may start "from" an earlier one and say only what differs.
// A broken cell is logged with its place and leaves the field as the row's constructor made it; so does a needed row that
// is missing.
template <class TRow>
class DataTable {
public:
    static bool Load(const std::string& name, bool keyedByText = false) {  // false when there are no rows
        const auto make = []() -> std::unique_ptr<ConfigRow> { return std::make_unique<TRow>(); };
        const auto copy = [](const ConfigRow& from, ConfigRow& to) {
            static_cast<TRow&>(to) = static_cast<const TRow&>(from);
        };
        return Tables::Load(Current(), {TypeOf<TRow>(), TRow::needed, make, copy}, name, keyedByText);
    }

    // Null when there is no such row. Rows stay where they are, even when the table is loaded anew.
    static const TRow* Get(int id) { return Row(Current().byId.Find(id)); }
    static const TRow& Need(int id) {  // where a row must be: without one, a log line and a row as it is made
        static const TRow none;
        const TRow* row = Get(id);
        if (!row) Tables::LogMissing(Current(), id);
        return row ? *row : none;
    }
    static const TRow* Get(const std::string& key) { return Row(Current().byKey.Find(key)); }

    static RowList<int, TRow> get_Rows() { return RowList<int, TRow>(Current().byId); }
    static RowList<std::string, TRow> get_RowsByKey() { return RowList<std::string, TRow>(Current().byKey); }

private:
    static TableRows& Current() {
        static const int number = Tables::NextNumber();
        return Tables::Get(number);
    }
    static const TRow* Row(ConfigRow* const* found) { return found ? static_cast<const TRow*>(*found) : nullptr; }
};
