#include "game/data/tables/data_table.h"
#include "engine/base/assets.h"
#include "game/progress/heroes/hero_records.h"
#include "tests/test_world.h"

namespace {
enum class Wood { Oak = 1, Beech = 4 };

struct Prize {
    int item = 0;
    std::string name;
};

struct ToyRow : ConfigRow {
    int weight = 7;
    float speed = 1;
    bool painted = false;
    Wood wood = Wood::Oak;
    std::string label = "toy";
    std::vector<int> rooms;
    std::vector<std::vector<int>> groups;
    Prize prize;
    std::vector<Prize> prizes;

    bool ParseField(const FieldDescriptor& cell) override {
        if (cell.isRowEnd) speed /= 1000;
        if (cell.name != "rooms") return false;
        rooms = {0};
        return true;
    }
};

std::string Describe(const ToyRow& row) {
    std::string text = fmt::format("{} {} {} {} {} {}", row.id, row.weight, row.speed, row.painted,
                                   static_cast<int>(row.wood), row.label);
    for (const auto& group : row.groups) text += fmt::format(" [{}]", fmt::join(group, " "));
    for (const Prize& each : row.prizes) text += fmt::format(" {}x{}", each.item, each.name);
    return text + ' ' + row.prize.name + std::to_string(row.rooms.size());
}

struct DataTableTest : testing::Test {
    DataTableTest() {
        static Types types;
        if (types.Find("ToyRow")) return;
        types.Add<Prize>().Fields<&Prize::item, &Prize::name>();
        types.Add<ToyRow>()
            .Fields<&ToyRow::weight, &ToyRow::speed, &ToyRow::painted, &ToyRow::wood, &ToyRow::label>()
            .Fields<&ToyRow::rooms, &ToyRow::groups, &ToyRow::prize, &ToyRow::prizes>();
    }
    bool Load(std::string_view json, bool keyedByText = false) {
        Service<Assets>().Add("tables/toys.json", json);
        return DataTable<ToyRow>::Load("toys", keyedByText);
    }

    TestWorld world;
};
}  // namespace

TEST_F(DataTableTest, ReadsCellsByTheTypeOfTheirField) {
    const struct {
        const char *cells, *row;
    } cases[] = {
        {R"("speed": 1500)", "1 7 1.5 false 1 toy 0"},
        {R"("weight": " +12 ", "painted": "1", "wood": "Beech", "label": "-")", "1 12 0.001 true 4  0"},
        {R"("painted": "0", "wood": "4", "label": 5, "weight": null)", "1 7 0.001 false 4 5 0"},
        {R"("groups": "1|2;3")", "1 7 0.001 false 1 toy [1 2] [3] 0"},
        {R"("groups": "1|2")", "1 7 0.001 false 1 toy [1 2] 0"},
        {R"("groups": [[1, 2], [3]])", "1 7 0.001 false 1 toy [1 2] [3] 0"},
        {R"("groups": "-", "rooms": "x")", "1 7 0.001 false 1 toy 1"},
        {R"("prize": "5|moss", "prizes": "5|moss;6|")", "1 7 0.001 false 1 toy 5xmoss 6x moss0"},
    };
    for (const auto& each : cases) {
        EXPECT_TRUE(Load(fmt::format(R"({{"1": {{{}}}}})", each.cells)));
        EXPECT_EQ(Describe(*DataTable<ToyRow>::Get(1)), each.row) << each.cells;
    }
}

TEST_F(DataTableTest, LosesOnlyTheBrokenCell) {
    EXPECT_TRUE(
        Load(R"({"1": {"weight": "heavy", "prize": "5", "label": "car"}, "x": {}, "3": {"wieght": 1}, "4": 5})"));
    EXPECT_EQ(Describe(*DataTable<ToyRow>::Get(1)), "1 7 0.001 false 1 car 0");
    EXPECT_EQ(DataTable<ToyRow>::get_Rows().Count(), 3u);
    EXPECT_EQ(world.Log(), R"(tables/toys.json: 1.weight: expected a whole number
tables/toys.json: 1.prize: a Prize has 2 parts
tables/toys.json: x: expected a whole number
tables/toys.json: 3.wieght: there is no such field
tables/toys.json: 4: expected a map
)");
}

TEST_F(DataTableTest, RowsStartFromEarlierOnes) {
    EXPECT_TRUE(
        Load(R"({"1": {"speed": 2000, "label": "car"}, "2": {"from": 1, "weight": 9}, "3": {"from": 2, "label": "bus"},
                         "4": {"from": 4, "weight": 1}, "5": {"from": 6}, "6": {}})"));
    const char* const rows[] = {"1 7 2 false 1 car 0", "2 9 2 false 1 car 0", "3 9 2 false 1 bus 0",
                                "4 1 0.001 false 1 toy 0"};
    for (int id = 1; id <= 4; ++id) EXPECT_EQ(Describe(*DataTable<ToyRow>::Get(id)), rows[id - 1]);
    EXPECT_EQ(world.Log(), R"(tables/toys.json: 4.from: there is no such row before this one
tables/toys.json: 5.from: there is no such row before this one
)");
}

TEST_F(DataTableTest, KeepsRowsThatSomeoneHolds) {
    EXPECT_FALSE(DataTable<ToyRow>::Get(1));
    Load(R"({"1": {"label": "old"}})");
    const ToyRow& old = *DataTable<ToyRow>::Get(1);
    EXPECT_FALSE(Load("{}"));
    EXPECT_FALSE(DataTable<ToyRow>::Get(1));
    EXPECT_EQ(old.label, "old");
    EXPECT_TRUE(Load(R"({"bear": {}})", true));
    EXPECT_EQ(DataTable<ToyRow>::Get("bear")->key, "bear");
    EXPECT_FALSE(DataTable<ToyRow>::Load("missing"));
    EXPECT_EQ(world.Log(), "table: there is no tables/missing.json\n");
}

TEST_F(DataTableTest, HasAllRowsThatTheGameNeeds) {
    Service<Assets>().Add("tables/heroes.json", R"({"1": {}, "2": {}, "3": {}, "5x": {}, "4": {}})");
    EXPECT_TRUE(DataTable<HeroRow>::Load("heroes"));
    EXPECT_EQ(DataTable<HeroRow>::Get(5)->key, "5");
    EXPECT_EQ(world.Log(), "tables/heroes.json: 5x: expected a whole number\ntables/heroes.json has no row 5\n");
}

TEST_F(DataTableTest, HasNoHeroWhoCannotBePlayed) {
    Service<Assets>().Add("tables/heroes.json", R"({"1": {"moveSpeed": 0}, "2": {"moveSpeed": -3, "hp": 0},
        "3": {"moveSpeed": 0.01, "attack": -1}, "4": {"moveSpeed": 4}, "5": {}})");
    EXPECT_TRUE(DataTable<HeroRow>::Load("heroes"));
    const HeroRow usual;
    for (const auto& [id, row] : DataTable<HeroRow>::get_Rows()) {
        EXPECT_EQ(row.moveSpeed, id == 4 ? 4 : usual.moveSpeed) << id;
        EXPECT_EQ(row.hp, usual.hp) << id;
        EXPECT_EQ(row.attack, usual.attack) << id;
    }
    EXPECT_TRUE(world.Log().starts_with("tables/heroes.json: 1.moveSpeed: a hero needs at least 2\n"));
}
