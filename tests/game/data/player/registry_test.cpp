#include "game/data/player/registry.h"
#include "engine/base/assets.h"
#include "game/data/tables/level_row.h"
#include "tests/test_world.h"

namespace {
struct ToyRecord : RegistryRecord<LevelRow> {
    int stars = 0;
};
using Toys = Registry<ToyRecord>;
}  // namespace

static void AddToys() {
    static Types types;
    if (!types.Find("ToyRecord")) types.Add<ToyRecord, DataObject>().Saved<&ToyRecord::stars>();
}

TEST(Registry, LosesNothingThatTheTableForgets) {
    AddToys();
    TestWorld world;
    const auto load = [](std::string_view levels) {
        Service<Assets>().Add("tables/levels.json", levels);
        DataTable<LevelRow>::Load("levels");
        Toys::Init();
        return Toys::get_Records().Count();
    };
    const int first = Toys::Register(1).id;
    ToyRecord& second = Toys::Register(2);
    second.stars = 5;
    EXPECT_TRUE(second.Save());
    EXPECT_TRUE(Toys::Remove(first));
    EXPECT_FALSE(Toys::Remove(first));
    EXPECT_THROW(Toys::Register(99), std::logic_error);

    const Ref<ToyRecord> held = second;
    EXPECT_EQ(load(R"({"1": {}, "2": {"stageCount": 20}})"), 1u);
    EXPECT_EQ(held->data->stageCount, 20);

    EXPECT_EQ(load(R"({"1": {}})"), 0u);
    EXPECT_EQ(Toys::Register(1).id, 3);  // and saves the list
    EXPECT_EQ(load(R"({"1": {}, "2": {}})"), 2u);
    EXPECT_EQ(Toys::FindByKey(2)->stars, 5);
    EXPECT_FALSE(ToyRecord().Save());

    Toys::Remove(Toys::FindByKey(2)->id, false);  // an exchange, but the game ends before the list is saved
    Toys::Register(1, false);
    EXPECT_EQ(load(R"({"1": {}, "2": {}})"), 2u);
    EXPECT_EQ(Toys::FindByKey(2)->stars, 5);

    const int latest = Toys::Register(1).id;
    SaveStore::Save("registry_last_id", latest - 1);  // as it was, after a power cut
    EXPECT_EQ(load(R"({"1": {}, "2": {}})"), 3u);
    Toys::Register(2);
    EXPECT_EQ(Toys::get_Records().Count(), 4u);
}

TEST(Registry, FindsItsRecordsWhenTheirListIsLost) {
    AddToys();
    TestWorld world;
    for (int i = 0; i < 12; ++i) Toys::Register(1 + i % 2);
    SaveStore::WriteBytes("ToyRecord_ids", "no list");
    Toys::Init();
    EXPECT_EQ(Toys::get_Records().Count(), 12u);
    EXPECT_EQ(Toys::get_Records().begin()->first, 1) << "in the same order";
    EXPECT_NE(world.Log(), "");
}
