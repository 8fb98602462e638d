#include "game/progress/config_table_loader.h"
#include "engine/base/assets.h"
#include "game/run/game_root.h"
#include "tests/test_world.h"

static std::string States(int mode) {
    std::string text;
    for (const auto& [id, row] : DataTable<LevelRow>::get_Rows())
        text += std::to_string(ConfigTableLoader::GetLevel(id, mode)->state);
    return text;
}

TEST(ConfigTableLoader, OpensTheNextChapterInTheModePlayed) {
    TestWorld world;
    EXPECT_EQ(States(0) + ' ' + States(2), "1000000 1000000");
    EXPECT_FALSE(ConfigTableLoader::IsOpenInMode(1, 2));
    std::string heard;
    Service<ConfigTableLoader>().onLevelCompleted.Add(
        {}, [&](int level, int mode) { heard += fmt::format("{}/{} ", level, mode); });
    ConfigTableLoader::CompleteLevel(1);
    ConfigTableLoader::CompleteLevel(1, 2);
    ConfigTableLoader::CompleteLevel(7);
    EXPECT_EQ(heard, "1/0 1/2 7/0 ");
    EXPECT_EQ(States(0) + ' ' + States(2) + ' ' + States(3), "3400003 3400000 1000000");
    EXPECT_TRUE(ConfigTableLoader::IsOpenInMode(1, 3));
    EXPECT_EQ(ConfigTableLoader::GetCurrentLevel(0), 2);
    EXPECT_EQ(TableRegistry<TimedSlotRecord>::Get(7)->state, TimedSlotRecord::Idle);
    EXPECT_FALSE(ConfigTableLoader::IsModeOpen(2));
    ConfigTableLoader::CompleteAllLevels();
    EXPECT_TRUE(ConfigTableLoader::IsModeOpen(2) && ConfigTableLoader::IsModeOpen(3));
    EXPECT_EQ(States(3), "3333333");
    EXPECT_EQ(ConfigTableLoader::GetCurrentLevel(3), 7);
}

TEST(ConfigTableLoader, FollowsAChangedTable) {
    TestWorld world;
    const auto load = [](std::string_view levels) {
        Service<Assets>().Add("tables/levels.json", levels);
        Service<ConfigTableLoader>().Reload();
        return States(0);
    };
    SaveStore::DeleteAll();
    EXPECT_EQ(load(R"({"1": {}, "2": {}, "3": {"open": 0}})"), "102");
    ConfigTableLoader::CompleteLevel(1);
    ConfigTableLoader::CompleteLevel(2);
    EXPECT_EQ(States(0), "332");
    EXPECT_EQ(load(R"({"1": {}, "2": {}, "3": {}, "4": {}})"), "3340");
    EXPECT_EQ(load(R"({"1": {}})"), "3");  // the others stay in the save
    EXPECT_EQ(load(R"({"1": {}, "2": {}, "3": {}, "4": {}})"), "3340");
}

TEST(ConfigTableLoader, KnowsWhichMilestonesAreReached) {
    TestWorld world;
    const int first = ConfigTableLoader::FindMilestoneId(1, 5), second = ConfigTableLoader::FindMilestoneId(1, 10);
    EXPECT_EQ(first * 10 + second, 12);
    EXPECT_EQ(ConfigTableLoader::FindMilestoneId(1, 6), -1);
    ConfigTableLoader::GetBestProgress(2) = {1, 12};
    ConfigTableLoader::RefreshMilestones(2);
    EXPECT_EQ(ConfigTableLoader::GetReachedMilestones(2).size(), 2u);
    EXPECT_EQ(ConfigTableLoader::GetNextMilestone(2)->stage, 20);
    EXPECT_TRUE(ConfigTableLoader::GetReachedMilestones(0).empty());
    EXPECT_EQ(ConfigTableLoader::GetMilestoneRowsOfLevel(7).size(), 6u);
}

TEST(ConfigTableLoader, RemembersWhoFinishedAChapter) {
    TestWorld world;
    ConfigTableLoader::AddEntry(2, 3, 5, 1000, 7);
    ConfigTableLoader::AddEntry(2, 3, 5, 2000, 8);
    ConfigTableLoader::AddEntry(1, 3, 5, 2000, 8);
    EXPECT_TRUE(ConfigTableLoader::HasEntry(2, 3, 5));
    EXPECT_FALSE(ConfigTableLoader::HasEntry(0, 3, 5));
    const auto pending = ConfigTableLoader::FindPendingEntry();
    EXPECT_EQ(pending->time, 1000);

    const auto pressC = [&] {
        world.Play("key C");
        return ConfigTableLoader::FindPendingEntry().has_value();
    };
    EXPECT_TRUE(pressC());
    GameRoot::get_Instance().debugMode = true;
    EXPECT_FALSE(pressC());
}
