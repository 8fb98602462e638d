#include "game/save/saved_value.h"
#include "game/save/keyed_value.h"
#include "tests/test_world.h"

TEST(SavedValue, ReadsLateAndWritesAtOnce) {
    TestWorld world;
    SaveStore::Save("count", 7);
    SavedValue<int> count{"count", 5}, fresh{"fresh", 5};
    EXPECT_EQ(count, 7);
    EXPECT_EQ(fresh, 5);
    EXPECT_FALSE(SaveStore::Has("fresh"));
    count.SetDefault(9);
    EXPECT_EQ(count, 7);
    fresh.Save();
    count = count + 1;
    EXPECT_EQ(SaveStore::Load<int>("fresh") + SaveStore::Load<int>("count"), 13);

    SavedList<int> list{"list"};
    list.Value().push_back(1);
    list.Save();
    list.Value().push_back(2);
    list.Load(true);
    EXPECT_EQ(list.Value().size(), 1u);
}

TEST(KeyedValue, SavesOnRequest) {
    TestWorld world;
    KeyedValue<std::string, int> coins{"coins", 3};
    EXPECT_FALSE(Shortcuts::Load(coins));
    Shortcuts::Save(coins);
    coins.value = 8;
    EXPECT_TRUE(Shortcuts::Load(coins));
    EXPECT_EQ(coins.value, 3);
    Shortcuts::Delete(coins);
    EXPECT_FALSE(SaveStore::Has("coins"));

    EXPECT_EQ(Shortcuts::Parse<int>("12") + Shortcuts::Parse<int>("abc") + Shortcuts::Parse<int>(""), 12);
    OrderedMap<std::string, int> map;
    EXPECT_TRUE(Shortcuts::TryAdd(map, "a", 1));
    EXPECT_FALSE(Shortcuts::TryAdd(map, "a", 2));
    EXPECT_FALSE(Shortcuts::SetIfChanged(map, "a", 1));
    EXPECT_TRUE(Shortcuts::SetIfChanged(map, "a", 3));
    EXPECT_EQ(Shortcuts::GetOrDefault(map, "a") + Shortcuts::GetOrDefault(map, "b"), 3);
}
