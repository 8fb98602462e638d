#include "game/progress/tasks.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/run_start.h"
#include "game/services/ads/remote_config.h"
#include "tests/test_world.h"

static int ClaimChests() {
    int claimed = 0;
    for (int chest = 1; chest <= 4; ++chest) claimed += !Tasks::ClaimChest(chest).empty();
    return claimed;
}

TEST(Tasks, AndClaimsBelongToTheirDay) {
    TestWorld world;
    const auto ids = [] {
        std::vector<int> all;
        for (const auto& [id, state] : Tasks::GetDailyTasks()) all.push_back(id);
        return all;
    };
    const std::vector<int> today = ids();
    const auto goTo = [&](int days) { Service<Clock>().date += days * 86400, world.Restart(); };
    DayCounterKeys::Add(Counter::ActivityPoints, 120);
    EXPECT_EQ(ClaimChests(), 4);
    world.Run(0.02s);
    goTo(1);
    EXPECT_EQ(ClaimChests(), 0);
    EXPECT_NE(ids(), today);
    goTo(-1);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::ActivityPoints), 120);
    EXPECT_EQ(ClaimChests(), 0);
    EXPECT_EQ(ids(), today);

    for (int day = 0; day < 20; ++day) goTo(1), ids(), world.Run(0.02s);
    EXPECT_LE(SaveStore::GetKeysFrom("daily_tasks_").size(), 8u) << "old days stay for good";
}

// What a player may be asked for, in the words of the counters.
static std::set<std::string> DrawnCounters() {
    std::set<std::string> drawn;
    for (int i = 0; i < 300; ++i) {
        Tasks::ResetDailyTasks();
        std::set<Counter> ofTheDay;
        for (const auto& [id, state] : Tasks::GetDailyTasks()) {
            ofTheDay.insert(DataTable<DailyTaskRow>::Get(id)->counter);
            drawn.insert(MemberName(DataTable<DailyTaskRow>::Get(id)->counter));
        }
        EXPECT_EQ(ofTheDay.size(), Tasks::perDay);  // no two of one kind
        EXPECT_FALSE(ofTheDay.contains(Counter::FreeRewardClaims) && ofTheDay.contains(Counter::FreeRewardGrants));
    }
    return drawn;
}

TEST(Tasks, AskForWhatCanBeDone) {
    TestWorld world;
    std::set<std::string> expected = {"LevelStartsMode0", "LevelsCleared",    "MonstersKilled",   "CoinsSpent",
                                      "GemsEarned",       "CoinsEarned",      "BoxesKind1",       "BoxesKind2",
                                      "BoxesOpened",      "FreeRewardClaims", "FreeRewardGrants", "HeroLevelUps",
                                      "AdsWatched"};
    EXPECT_EQ(DrawnCounters(), expected);

    ConfigTableLoader::CompleteLevel(1);  // opens the next one, and a slot
    EquipData::AddItemsFromSpecs(std::vector(3, EquipSpec{.type = 1, .quality = 2}));
    GameDataManager::AddGems(100, false);
    GameDataManager::AddItem(11, 100, false);
    expected.merge(std::set<std::string>{"LevelEntriesMarked", "ChestsOpened", "Merges", "CoinUpgrades", "GemsSpent",
                                         "HeroUpgrades"});
    EXPECT_EQ(DrawnCounters(), expected);

    ConfigTableLoader::GetLevel(2, GameMode::Adventure)->state = LevelRecord::Seen;
    ConfigTableLoader::GetLevel(2, GameMode::Adventure)->Save();
    ConfigTableLoader::CompleteLevel(1, GameMode::Hard);  // the next one there waits for the adventure
    expected.erase("LevelEntriesMarked");
    EXPECT_EQ(DrawnCounters(), expected);
}

TEST(Tasks, CountWhatIsDoneInTheVeryFirstRun) {
    TestWorld world;
    StartFirstLevel();
    for (const auto& [id, task] : DataTable<DailyTaskRow>::get_Rows()) DayCounterKeys::Add(task.counter, task.target);
    for (const auto& [id, state] : Tasks::GetDailyTasks()) EXPECT_EQ(Tasks::GetDailyStatus(id), TaskStatus::Claimable);
}

TEST(Tasks, NewOnesComeWhenAllThatIsDoneIsClaimed) {
    TestWorld world;
    constexpr int earn20Gems = 50300, beat50Monsters = 10900;  // which pays eight, as the other does
    auto& today = Tasks::GetDailyTasks();
    today.Clear();
    today[earn20Gems] = today[beat50Monsters] = {};
    GameDataManager::AddGems(15, false);
    DayCounterKeys::Add(Counter::MonstersKilled, 50);
    EXPECT_EQ(Tasks::Reroll()->size(), 2);
    EXPECT_EQ(GameDataManager::GetGems(), 31);
}

TEST(Tasks, ToWatchVideosEndWhenTheyAreBoughtAway) {
    TestWorld world;
    constexpr int watchThree = 50502;
    auto& today = Tasks::GetDailyTasks();
    today.Clear();
    today[watchThree] = {};
    DayCounterKeys::Add(Counter::AdsWatched);
    EXPECT_EQ(Tasks::GetDailyStatus(watchThree), TaskStatus::InProgress);
    RemoteConfig::SetAdsRemoved(false);
    EXPECT_EQ(Tasks::GetDailyProgress(watchThree), 3);
    EXPECT_EQ(Tasks::ClaimDaily(watchThree).size(), 1u);
    EXPECT_EQ(Tasks::ClaimDaily(watchThree).size(), 0u);
}

TEST(Tasks, BetterGearCountsToo) {
    TestWorld world;
    const auto status = [](int id) { return Tasks::GetAchievementStatus(*DataTable<AchievementRow>::Get(id)); };
    constexpr int allGood = 30000, allRare = 30001;
    for (int type = 1; type <= slotCount; ++type)
        EquipData::AddItemsFromSpecs({{.type = type, .quality = type == 1 ? 2 : 4, .level = 0}});
    EquipData::EquipBest();
    EXPECT_EQ(status(allGood), TaskStatus::Claimable);
    EXPECT_EQ(status(allRare), TaskStatus::InProgress);

    constexpr int twoChapters = 20300, fifthRank = 10200;  // of hero 3
    const auto reach = [&](GameMode mode, int rank) {
        ConfigTableLoader::CompleteLevel(1, mode);
        GameDataManager::get_Instance().idLevels.Value()[3].level = rank;
        GameDataManager::get_Instance().idLevels.Save();
        return std::pair(status(twoChapters), status(fifthRank));
    };
    EXPECT_EQ(reach(GameMode::Adventure, 4), std::pair(TaskStatus::InProgress, TaskStatus::InProgress));
    EXPECT_EQ(reach(GameMode::Hard, 5), std::pair(TaskStatus::Claimable, TaskStatus::Claimable));
}
