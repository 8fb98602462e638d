#include "game/data/tables/data_table.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"

#include <fmt/format.h>

#include <unordered_map>

static std::string Path(const std::string& name) { return "tables/" + name + ".json"; }

static const Value* Open(const std::string& name) {  // null when it cannot be read
    const Value* table = nullptr;
    Guard(nullptr, "table", [&] { table = &Service<Assets>().Load(Path(name)); });
    return table;
}

using RowsByKey = std::unordered_map<std::string_view, ConfigRow*>;

static void FillCells(ConfigRow& row, const RowKind& kind, const Value& cells, const Place& at, const RowsByKey& rows) {
    static const Value noText = "";
    void* const object = dynamic_cast<void*>(&row);
    ForEach(cells, at, [&](const std::string& name, const Value& cell, const Place& here) {
        if (cell.IsNull()) return;
        if (name == "from") {
            const auto start = rows.find(cell.As<std::string>());
            if (start == rows.end()) ThrowBadData("there is no such row before this one");
            return kind.copy(*start->second, row);
        }
        const auto* text = cell.Get<std::string>();
        const Value& value = text && *text == "-" ? noText : cell;
        if (!row.ParseField({name, value})) kind.type.ReadField(object, name, value, here);
    });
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

void Tables::LogMissing(const TableRows& table, int id) { Log(fmt::format("{} has no row {}", table.file, id)); }

bool Tables::Load(TableRows& table, const RowKind& kind, const std::string& name, bool keyedByText) {
    static const Value nothing = Value::Map();
    const Value* rows = Open(name);
    if (!rows && !table.made.empty()) return false;
    if (!rows) rows = &nothing;  // so that those that are needed are there
    const auto make = [&]() -> ConfigRow& { return *table.made.emplace_back(kind.make()); };
    table.file = Path(name);
    table.byId.Clear();
    table.byKey.Clear();
    RowsByKey made;
    ForEach(*rows, {Path(name)}, [&](const std::string& key, const Value& cells, const Place& at) {
        const int id = keyedByText ? 0 : Value(key).As<int>();
        ConfigRow& row = make();
        FillCells(row, kind, cells, at, made);
        row.id = id;
        row.key = key;
        (keyedByText ? table.byKey[key] : table.byId[id]) = made[key] = &row;
    });
    ForEach(*rows, {Path(name)},
            [&](const std::string& key, const Value&, const Place&) {  // when none starts from them
                if (const auto row = made.find(key); row != made.end()) row->second->ParseField({"", "", true});
            });
    if (keyedByText) return table.byKey.Count() > 0;
    for (int id = 1; id <= kind.needed; ++id) {
        if (table.byId.Find(id)) continue;
        LogMissing(table, id);
        ConfigRow& row = make();
        row.id = id;
        row.key = std::to_string(id);
        table.byId[id] = &row;
    }
    return table.byId.Count() > 0;
}
