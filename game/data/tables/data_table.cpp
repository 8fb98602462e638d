#include "game/data/tables/data_table.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"

#include <fmt/format.h>

const Value* Tables::Open(const std::string& name) {
    const Value* table = nullptr;
    Guard(nullptr, "table", [&] { table = &Service<Assets>().Load(Path(name)); });
    return table;
}

void Tables::LogMissing(std::string_view row, int id) { Log(fmt::format("there is no {} {}", row, id)); }

bool Tables::DropReplacement(const std::string& name) {
    if (!Service<Assets>().DropReplacement(Path(name))) return false;
    Log(fmt::format("{}: the game's own table counts", Path(name)));
    return true;
}

void Tables::FillRow(ConfigRow& row, const Type& type, void* object, const Value& cells, const Place& at) {
    static const std::string noName;
    static const Value noText = "";
    ForEach(cells, at, [&](const std::string& name, const Value& cell, const Place& here) {
        if (cell.IsNull()) return;
        const auto* text = cell.Get<std::string>();
        const Value& value = text && *text == "-" ? noText : cell;
        if (!row.ParseField({name, value})) type.ReadField(object, name, value, here);
    });
    row.ParseField({noName, noText, true});
}
