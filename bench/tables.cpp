#include "app/stage.h"
#include "bench/milliseconds.h"
#include "engine/base/assets.h"
#include "game/combat/monsters/monster_row.h"

#include <fmt/core.h>

// What it costs to load as many tables as the full game has, from their text to rows; and the largest of them.

namespace {
enum class Kind { Plain, Rare, Boss };

struct SampleRow : ConfigRow {
    int health = 0, attack = 0, price = 0;
    float speed = 0, range = 0;
    bool flies = false;
    Kind kind = Kind::Plain;
    std::string prefab, icon;
    std::vector<int> skills;
    std::vector<std::vector<int>> groups;
};
}

static std::string MakeTable(int rows) {
    std::string text = "{";
    for (int id = 1; id <= rows; ++id)
        text += fmt::format(R"({}"{}": {{"health": {}, "attack": {}, "price": "{}", "speed": 1.25, "range": "3.5",
            "flies": {}, "kind": "Rare", "prefab": "prefabs/units/bat.json", "icon": "icons/bat", "skills": "1|2|3",
            "groups": "101|102;201"}})",
                            id == 1 ? "" : ",", id, id * 10, id, id * 5, id % 2);
    return text + '}';
}

int main() {
    Types types;
    types.Add<Kind>().Members<Kind::Plain, Kind::Rare, Kind::Boss>();
    types.Add<SampleRow>()
        .Fields<&SampleRow::health, &SampleRow::attack, &SampleRow::price, &SampleRow::speed, &SampleRow::range>()
        .Fields<&SampleRow::flies, &SampleRow::kind, &SampleRow::prefab, &SampleRow::icon>()
        .Fields<&SampleRow::skills, &SampleRow::groups>();
    const Stage stage{Stage::Settings{}};
    constexpr int tables = 60, rows = 100;
    const std::string text = MakeTable(rows);
    const double time = MillisecondsOf([&] {
        for (int i = 0; i < tables; ++i) {
            Service<Assets>().Add("tables/sample.json", text);
            DataTable<SampleRow>::Load("sample");
        }
    });
    fmt::print("{} tables with {} rows each, {} kB: {:.0f} ms\n", tables, rows, tables * text.size() / 1000, time);
    Service<Assets>().Forget("tables");
    const double monsters = MillisecondsOf([] { DataTable<MonsterRow>::Load("monsters"); });
    fmt::print("{} monsters: {:.0f} ms\n", DataTable<MonsterRow>::get_Rows().Count(), monsters);
}
