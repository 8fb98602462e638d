#include "game/progress/config_table_loader.h"
#include "engine/base/assets.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "tests/test_world.h"

static std::string States(GameMode mode) {
    std::string text;
    for (const auto& [id, row] : DataTable<LevelRow>::get_Rows())
        text += std::to_string(ConfigTableLoader::GetLevel(id, mode)->state);
    return text;
}

TEST(ConfigTableLoader, OpensTheNextChapterInTheModePlayed) {
    TestWorld world;
    EXPECT_EQ(States(GameMode::Adventure) + ' ' + States(GameMode::Hard), "1000000 1000000");
    EXPECT_FALSE(ConfigTableLoader::IsOpenInMode(1, GameMode::Hard));
    std::string heard;
    Service<ConfigTableLoader>().onLevelCompleted.Add(
        {}, [&](int level, GameMode mode) { heard += fmt::format("{}/{} ", level, static_cast<int>(mode)); });
    ConfigTableLoader::CompleteLevel(1);
    ConfigTableLoader::CompleteLevel(1, GameMode::Hard);
    ConfigTableLoader::CompleteLevel(7);
    EXPECT_EQ(heard, "1/0 1/2 7/0 ");
    EXPECT_EQ(States(GameMode::Adventure) + ' ' + States(GameMode::Hard) + ' ' + States(GameMode::Heroic),
              "3400003 3400000 1000000");
    EXPECT_TRUE(ConfigTableLoader::IsOpenInMode(1, GameMode::Heroic));
    EXPECT_EQ(ConfigTableLoader::GetCurrentLevel(GameMode::Adventure), 2);
    EXPECT_EQ(TableRegistry<TimedSlotRecord>::Get(7)->state, TimedSlotRecord::Idle);
    EXPECT_FALSE(ConfigTableLoader::IsModeOpen(GameMode::Hard));
    ConfigTableLoader::CompleteAllLevels();
    EXPECT_TRUE(ConfigTableLoader::IsModeOpen(GameMode::Hard) && ConfigTableLoader::IsModeOpen(GameMode::Heroic));
    EXPECT_EQ(States(GameMode::Heroic), "3333333");
    EXPECT_EQ(ConfigTableLoader::GetCurrentLevel(GameMode::Heroic), 7);
}

TEST(ConfigTableLoader, FollowsAChangedTable) {
    TestWorld world;
    const auto load = [](std::string_view levels) {
        Service<Assets>().Add("tables/levels.json", levels);
        Service<ConfigTableLoader>().Reload();
        return States(GameMode::Adventure);
    };
    SaveStore::DeleteAll();
    EXPECT_EQ(load(R"({"1": {}, "2": {}, "3": {"open": 0}})"), "102");
    ConfigTableLoader::CompleteLevel(1);
    ConfigTableLoader::CompleteLevel(2);
    EXPECT_EQ(States(GameMode::Adventure), "332");
    EXPECT_EQ(load(R"({"1": {}, "2": {}, "3": {}, "4": {}})"), "3340");
    EXPECT_EQ(load(R"({"1": {}})"), "3");  // the others stay in the save
    EXPECT_EQ(load(R"({"1": {}, "2": {}, "3": {}, "4": {}})"), "3340");
}

TEST(ConfigTableLoader, KnowsWhichMilestonesAreReached) {
    TestWorld world;
    const int first = ConfigTableLoader::FindMilestoneId(1, 5), second = ConfigTableLoader::FindMilestoneId(1, 10);
    EXPECT_EQ(first * 10 + second, 12);
    EXPECT_EQ(ConfigTableLoader::FindMilestoneId(1, 6), -1);
    ConfigTableLoader::GetBestProgress(GameMode::Hard) = {1, 12};
    ConfigTableLoader::RefreshMilestones(GameMode::Hard);
    EXPECT_EQ(ConfigTableLoader::GetReachedMilestones(GameMode::Hard).size(), 2u);
    EXPECT_EQ(ConfigTableLoader::GetNextMilestone(GameMode::Hard)->stage, 20);
    EXPECT_TRUE(ConfigTableLoader::GetReachedMilestones(GameMode::Adventure).empty());
    EXPECT_EQ(ConfigTableLoader::GetMilestoneRowsOfLevel(7).size(), 6u);
}

TEST(ConfigTableLoader, KnowsFromTheFarthestRoomWhatARecordHasLost) {
    TestWorld world;
    for (const int chapter : {1, 2})
        EXPECT_TRUE(GameDataManager::RecordLevelProgress(chapter, 50, GameMode::Adventure));
    EXPECT_TRUE(GameDataManager::RecordLevelProgress(3, 5, GameMode::Adventure));
    const std::string states = States(GameMode::Adventure);
    const auto milestones = ConfigTableLoader::GetReachedMilestones(GameMode::Adventure).size();
    world.Restart();
    for (const char* key : {"LevelRecord_1", "LevelRecord_2", "MilestoneRecord_1"}) SaveStore::Delete(key);
    world.Restart();
    EXPECT_EQ(States(GameMode::Adventure), states);
    EXPECT_EQ(ConfigTableLoader::GetReachedMilestones(GameMode::Adventure).size(), milestones);
}

TEST(ConfigTableLoader, DecidesAnewWhereTheSaveHasAnUnknownState) {
    TestWorld world;
    ConfigTableLoader::GetLevel(1, GameMode::Adventure)->state = 7;
    ConfigTableLoader::GetLevel(1, GameMode::Adventure)->Save();
    world.Restart();
    EXPECT_EQ(States(GameMode::Adventure), "1000000");
}

TEST(ConfigTableLoader, RemembersWhoFinishedAChapter) {
    TestWorld world;
    ConfigTableLoader::AddEntry(GameMode::Hard, 3, 5, 1000, 7);
    ConfigTableLoader::AddEntry(GameMode::Hard, 3, 5, 2000, 8);
    ConfigTableLoader::AddEntry(GameMode::Endless, 3, 5, 2000, 8);
    EXPECT_TRUE(ConfigTableLoader::HasEntry(GameMode::Hard, 3, 5));
    EXPECT_FALSE(ConfigTableLoader::HasEntry(GameMode::Adventure, 3, 5));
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
