#include "game/progress/config_table_loader.h"
#include "engine/base/assets.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "tests/test_world.h"

static std::string States(Mode mode) {
    std::string text;
    for (const auto& [id, row] : DataTable<LevelRow>::get_Rows())
        text += std::to_string(ConfigTableLoader::GetLevel(id, mode)->state);
    return text;
}

TEST(ConfigTableLoader, OpensTheNextChapterInTheModePlayed) {
    TestWorld world;
    EXPECT_EQ(States(Mode::Adventure) + ' ' + States(Mode::Hard), "1000000 1000000");
    EXPECT_FALSE(ConfigTableLoader::IsOpenInMode(1, Mode::Hard));
    std::string heard;
    Service<ConfigTableLoader>().onLevelCompleted.Add(
        {}, [&](int level, Mode mode) { heard += fmt::format("{}/{} ", level, static_cast<int>(mode)); });
    ConfigTableLoader::CompleteLevel(1);
    ConfigTableLoader::CompleteLevel(1, Mode::Hard);
    ConfigTableLoader::CompleteLevel(7);
    EXPECT_EQ(heard, "1/0 1/2 7/0 ");
    EXPECT_EQ(States(Mode::Adventure) + ' ' + States(Mode::Hard) + ' ' + States(Mode::Heroic),
              "3400003 3400000 1000000");
    EXPECT_TRUE(ConfigTableLoader::IsOpenInMode(1, Mode::Heroic));
    EXPECT_EQ(ConfigTableLoader::GetCurrentLevel(Mode::Adventure), 2);
    EXPECT_EQ(TableRegistry<TimedSlotRecord>::Get(7)->state, TimedSlotRecord::Idle);
    EXPECT_FALSE(ConfigTableLoader::IsModeOpen(Mode::Hard));
    ConfigTableLoader::CompleteAllLevels();
    EXPECT_TRUE(ConfigTableLoader::IsModeOpen(Mode::Hard) && ConfigTableLoader::IsModeOpen(Mode::Heroic));
    EXPECT_EQ(States(Mode::Heroic), "3333333");
    EXPECT_EQ(ConfigTableLoader::GetCurrentLevel(Mode::Heroic), 7);
}

TEST(ConfigTableLoader, FollowsAChangedTable) {
    TestWorld world;
    const auto load = [](std::string_view levels) {
        Service<Assets>().Add("tables/levels.json", levels);
        Service<ConfigTableLoader>().Reload();
        return States(Mode::Adventure);
    };
    SaveStore::DeleteAll();
    EXPECT_EQ(load(R"({"1": {}, "2": {}, "3": {"open": 0}})"), "102");
    ConfigTableLoader::CompleteLevel(1);
    ConfigTableLoader::CompleteLevel(2);
    EXPECT_EQ(States(Mode::Adventure), "332");
    EXPECT_EQ(load(R"({"1": {}, "2": {}, "3": {}, "4": {}})"), "3340");
    EXPECT_EQ(load(R"({"1": {}})"), "3");  // the others stay in the save
    EXPECT_EQ(load(R"({"1": {}, "2": {}, "3": {}, "4": {}})"), "3340");
}

TEST(ConfigTableLoader, KnowsWhichMilestonesAreReached) {
    TestWorld world;
    const int first = ConfigTableLoader::FindMilestoneId(1, 5), second = ConfigTableLoader::FindMilestoneId(1, 10);
    EXPECT_EQ(first * 10 + second, 12);
    EXPECT_EQ(ConfigTableLoader::FindMilestoneId(1, 6), -1);
    ConfigTableLoader::GetBestProgress(Mode::Hard) = {1, 12};
    ConfigTableLoader::RefreshMilestones(Mode::Hard);
    EXPECT_EQ(ConfigTableLoader::GetReachedMilestones(Mode::Hard).size(), 2u);
    EXPECT_EQ(ConfigTableLoader::GetNextMilestone(Mode::Hard)->stage, 20);
    EXPECT_TRUE(ConfigTableLoader::GetReachedMilestones(Mode::Adventure).empty());
    EXPECT_EQ(ConfigTableLoader::GetMilestoneRowsOfLevel(7).size(), 6u);
}

TEST(ConfigTableLoader, KnowsFromTheFarthestRoomWhatARecordHasLost) {
    TestWorld world;
    for (const int chapter : {1, 2}) EXPECT_TRUE(GameDataManager::RecordLevelProgress(chapter, 50, Mode::Adventure));
    EXPECT_TRUE(GameDataManager::RecordLevelProgress(3, 5, Mode::Adventure));
    const std::string states = States(Mode::Adventure);
    const auto milestones = ConfigTableLoader::GetReachedMilestones(Mode::Adventure).size();
    for (const char* key : {"LevelRecord_1", "LevelRecord_2", "MilestoneRecord_1"}) SaveStore::Delete(key);
    world.Restart();
    EXPECT_EQ(States(Mode::Adventure), states);
    EXPECT_EQ(ConfigTableLoader::GetReachedMilestones(Mode::Adventure).size(), milestones);
}

TEST(ConfigTableLoader, RemembersWhoFinishedAChapter) {
    TestWorld world;
    ConfigTableLoader::AddEntry(Mode::Hard, 3, 5, 1000, 7);
    ConfigTableLoader::AddEntry(Mode::Hard, 3, 5, 2000, 8);
    ConfigTableLoader::AddEntry(Mode::Endless, 3, 5, 2000, 8);
    EXPECT_TRUE(ConfigTableLoader::HasEntry(Mode::Hard, 3, 5));
    EXPECT_FALSE(ConfigTableLoader::HasEntry(Mode::Adventure, 3, 5));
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
