#pragma once

#include "engine/base/services.h"
#include "engine/base/type.h"

#include <deque>

// One cell on its way into a row.
struct FieldDescriptor {
    const std::string& name;  // of the column, and of the row's field
    const Value& value;       // cell.value.As<int>()
    bool isRowEnd = false;    // the one call after a row's last cell; it has neither name nor value
};

// What all rows of all tables have.
struct ConfigRow {
    int id = 0;       // the row's key as a number,
    std::string key;  // or as a text, in a table that is keyed by text

    // The game counts on rows 1 to this one, so they are always there: see DataTable. Row types may have their own.
    static constexpr int needed = 0;

    virtual ~ConfigRow() = default;
    // Here a row can read a cell in its own way (true: it has), and derive one field from others at the row's end.
    virtual bool ParseField(const FieldDescriptor&) { return false; }
};

// What reading a table takes, whatever its rows are.
struct Tables {
    static std::string Path(const std::string& name) { return "tables/" + name + ".json"; }
    static const Value* Open(const std::string& name);  // null when it cannot be read
    static void LogMissing(std::string_view row, int id);
    static bool DropReplacement(const std::string& name);  // see Assets
    static void FillRow(ConfigRow& row, const Type& type, void* object, const Value& cells, const Place& at);
};

// A table of the game's data, one for each type of row:
//     struct LevelRow : ConfigRow { int stageCount = 0; };
//     types.Add<LevelRow>().Fields<&LevelRow::stageCount>();        in the room's types.cpp
//     { "1": { "stageCount": 50 }, "2": { "stageCount": 50 } }      in assets/tables/levels.json
//     DataTable<LevelRow>::Load("levels");                          once, by its owner
//     DataTable<LevelRow>::Get(1)->stageCount
// A broken cell is logged with its place and leaves the field as the row's constructor made it. A newer or regional copy
// that lacks a needed row gives way to the game's own table; if that one lacks it, too, the row is as it is made.
template <class TRow>
class DataTable {
public:
    static bool Load(const std::string& name, bool keyedByText = false);  // false when there are no rows

    // Null when there is no such row. Rows stay where they are, even when the table is loaded anew.
    static const TRow* Get(int id) { return Current().rows.back().Find(id); }
    static const TRow& Need(int id) {  // where a row must be: without one, a log line and a row as it is made
        static const TRow none;
        const TRow* row = Get(id);
        if (!row) Tables::LogMissing(NameOf<TRow>(), id);
        return row ? *row : none;
    }
    static const TRow* Get(const std::string& key) { return Current().rowsByKey.back().Find(key); }

    static const OrderedMap<int, TRow>& get_Rows() { return Current().rows.back(); }
    static const OrderedMap<std::string, TRow>& get_RowsByKey() { return Current().rowsByKey.back(); }

private:
    template <class Key>
    using Loads = std::deque<OrderedMap<Key, TRow>>;  // the last one counts, the others keep their rows

    static DataTable& Current() { return OnDemand<DataTable>(); }
    template <class Key>
    static bool Fill(Loads<Key>& loads, const std::string& name);

    Loads<int> rows{1};
    Loads<std::string> rowsByKey{1};
};

template <class TRow>
bool DataTable<TRow>::Load(const std::string& name, bool keyedByText) {
    return keyedByText ? Fill(Current().rowsByKey, name) : Fill(Current().rows, name);
}

template <class TRow>
template <class Key>
bool DataTable<TRow>::Fill(Loads<Key>& loads, const std::string& name) {
    const Value* table = Tables::Open(name);
    if (!table) return false;
    auto& rows = loads.emplace_back();
    ForEach(*table, {Tables::Path(name)}, [&](const std::string& keyText, const Value& cells, const Place& at) {
        const Key key = Value(keyText).As<Key>();
        TRow& row = rows[key];
        row.key = keyText;
        if constexpr (std::same_as<Key, int>) row.id = key;
        Tables::FillRow(row, TypeOf<TRow>(), &row, cells, at);
    });
    if constexpr (std::same_as<Key, int>)
        for (int id = 1; id <= TRow::needed; ++id) {
            if (rows.Find(id)) continue;
            Tables::LogMissing(NameOf<TRow>(), id);
            if (Tables::DropReplacement(name)) {
                loads.pop_back();
                return Fill(loads, name);
            }
            rows[id].id = id;
            rows[id].key = std::to_string(id);
        }
    return rows.Count() > 0;
}
