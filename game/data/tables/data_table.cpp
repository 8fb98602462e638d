#include "game/data/tables/data_table.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"

#include <fmt/format.h>

#include <map>

static std::string Path(const std::string& name) { return "tables/" + name + ".json"; }

static const Value* Open(const std::string& name) {  // null when it cannot be read
    const Value* table = nullptr;
    Guard(nullptr, "table", [&] { table = &Service<Assets>().Load(Path(name)); });
    return table;
}

using EarlierRows = std::map<std::string, const Value*>;

static void FillCells(ConfigRow& row, const Type& type, const Value& cells, const Place& at, const EarlierRows& rows) {
    static const Value noText = "";
    ForEach(cells, at, [&](const std::string& name, const Value& cell, const Place& here) {
        if (cell.IsNull()) return;
        if (name == "from") {
            const auto start = rows.find(cell.As<std::string>());
            if (start == rows.end()) ThrowBadData("there is no such row before this one");
            return FillCells(row, type, *start->second, here, rows);
        }
        const auto* text = cell.Get<std::string>();
        const Value& value = text && *text == "-" ? noText : cell;
        if (!row.ParseField({name, value})) type.ReadField(dynamic_cast<void*>(&row), name, value, here);
    });
}

static void FillRow(ConfigRow& row, const Type& type, const Value& cells, const Place& at, const EarlierRows& rows) {
    FillCells(row, type, cells, at, rows);
    row.ParseField({"", "", true});
}

int Tables::NextNumber() {
    static int count = 0;
    return count++;
}

TableRows& Tables::Get(int number) {
    auto& all = OnDemand<Tables>().all;
    while (static_cast<int>(all.size()) <= number) all.emplace_back();
    return all[number];
}

void Tables::LogMissing(std::string_view row, int id) { Log(fmt::format("there is no {} {}", row, id)); }

bool Tables::Load(TableRows& table, const RowKind& kind, const std::string& name, bool keyedByText) {
    const Value* rows = Open(name);
    if (!rows) return false;
    const auto make = [&](const std::string& key) -> ConfigRow& {
        ConfigRow& row = *table.made.emplace_back(kind.make());
        row.key = key;
        return row;
    };
    table.byId.Clear();
    table.byKey.Clear();
    EarlierRows earlier;
    ForEach(*rows, {Path(name)}, [&](const std::string& key, const Value& cells, const Place& at) {
        const int id = keyedByText ? 0 : Value(key).As<int>();
        ConfigRow& row = make(key);
        row.id = id;
        (keyedByText ? table.byKey[key] : table.byId[id]) = &row;
        FillRow(row, kind.type, cells, at, earlier);
        earlier[key] = &cells;
    });
    if (keyedByText) return table.byKey.Count() > 0;
    for (int id = 1; id <= kind.needed; ++id) {
        if (table.byId.Find(id)) continue;
        LogMissing(kind.type.name, id);
        if (Service<Assets>().DropReplacement(Path(name))) {
            Log(fmt::format("{}: the game's own table counts", Path(name)));
            return Load(table, kind, name, keyedByText);
        }
        ConfigRow& row = make(std::to_string(id));
        row.id = id;
        table.byId[id] = &row;
    }
    return table.byId.Count() > 0;
}
