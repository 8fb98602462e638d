#include "game/progress/heroes/hero_tracks.h"
#include "game/data/program/app_config.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "tests/test_world.h"

static int Gems() { return static_cast<int>(GameDataManager::GetGems()); }

TEST(HeroTracks, OpenWithTheFourthChapterAndAreNewUntilTheFirstVisit) {
    TestWorld world;
    EXPECT_TRUE(GameDataManager::RecordLevelProgress(3, 50, GameMode::Adventure));
    EXPECT_TRUE(GameDataManager::RecordLevelProgress(4, 49, GameMode::Adventure));
    EXPECT_FALSE(HeroTrackManager::IsUnlocked() || HeroTrackManager::ConsumeNewContentFlag());
    EXPECT_TRUE(GameDataManager::RecordLevelProgress(4, 50, GameMode::Adventure));
    EXPECT_TRUE(HeroTrackManager::IsUnlocked() && HeroTrackManager::ConsumeNewContentFlag());
    world.Restart();
    EXPECT_TRUE(HeroTrackManager::IsUnlocked());
    EXPECT_FALSE(HeroTrackManager::GetNewContentFlag());
}

TEST(HeroTracks, GiveEachStepToEachHeroOnce) {
    TestWorld world;
    using enum HeroTrackManager::Slot;
    for (const int hero : {HeroId::Squire, HeroId::Lamplighter}) GameDataManager::RaiseRecord(hero, 20);
    EXPECT_EQ(HeroTrackManager::GetSlotState(HeroId::Squire, 1), Locked);  // he is not there yet
    GameDataManager::UnlockRecord(HeroId::Squire);
    EXPECT_EQ(HeroTrackManager::GetSlotState(HeroId::Squire, 1), Claimable);
    EXPECT_EQ(HeroTrackManager::GetSlotState(HeroId::Squire, 5), Locked);
    EXPECT_EQ(HeroTrackManager::NextThreshold(HeroId::Squire), 30);
    EXPECT_EQ(HeroTrackManager::GetSlotState(HeroId::Squire, 99), Nothing);

    EXPECT_EQ(HeroTrackManager::ClaimTier(HeroId::Squire, 3).size(), 1u);
    EXPECT_EQ(Gems(), 20);
    world.Restart();
    EXPECT_TRUE(HeroTrackManager::ClaimTier(HeroId::Squire, 3).empty());
    EXPECT_TRUE(HeroTrackManager::ClaimTier(HeroId::Squire, 5).empty());
    EXPECT_EQ(HeroTrackManager::GetSlotState(HeroId::Squire, 3), Claimed);
    HeroTrackManager::ClaimTier(HeroId::Lamplighter, 3);
    EXPECT_EQ(Gems(), 40);

    const Rewards chest = HeroTrackManager::ClaimTier(HeroId::Squire, 4);  // opened at once
    ASSERT_EQ(chest.size(), 1u);
    EXPECT_TRUE(chest[0].piece);
}

TEST(HeroTracks, KeepWhatOnlyANewerProgramKnows) {
    TestWorld world;
    GameDataManager::RaiseRecord(HeroId::Lamplighter, 20);
    RewardEntry& reward = const_cast<TierRow&>(DataTable<TierRow>::Need(1)).rewards.at(HeroId::Lamplighter - 1);
    const RewardEntry known = std::exchange(reward, {{}, RewardKind::Privilege, 999, 1});
    EXPECT_TRUE(HeroTrackManager::ClaimTier(HeroId::Lamplighter, 1).empty());
    reward = known;
    EXPECT_FALSE(HeroTrackManager::ClaimTier(HeroId::Lamplighter, 1).empty());
}

TEST(HeroTracks, GiveGemsForTheFirstRunOfEachDay) {
    TestWorld world;
    EXPECT_FALSE(HeroTrackManager::CountClaimable() || HeroTrackManager::ClaimDailyGems());
    HeroTrackManager::CountRun();
    EXPECT_TRUE(HeroTrackManager::CountClaimable() && HeroTrackManager::ClaimDailyGems());
    HeroTrackManager::CountRun();
    EXPECT_FALSE(HeroTrackManager::CountClaimable() || HeroTrackManager::ClaimDailyGems());
    EXPECT_EQ(Gems(), HeroTrackManager::dailyGems);
    Service<Clock>().date += 86400;
    world.Restart();
    EXPECT_EQ(HeroTrackManager::GetDailyState(), HeroTrackManager::Daily::Waits);
}

TEST(HeroTracks, GiveNothingForARunOnAnotherComputer) {
    TestWorld world;
    GameDataManager::RaiseBest(HeroId::Lamplighter, 300);
    world.Restart();
    EXPECT_EQ(GameDataManager::GetBestKind().second, 300);
    EXPECT_EQ(HeroTrackManager::GetPoints(HeroId::Lamplighter), 0);
}

TEST(HeroTracks, BeginAnewWithASeason) {
    TestWorld world;
    GameDataManager::RaiseRecord(HeroId::Lamplighter, 20);
    HeroTrackManager::CountRun();
    HeroTrackManager::ClaimDailyGems();
    HeroTrackManager::ClaimTier(HeroId::Lamplighter, 1);
    world.Restart();
    EXPECT_EQ(GameDataManager::GetBestKind().second, 20);

    const auto begin = [](int season) {
        Service<AppConfigJson>().root = JsonUtil::Parse(fmt::format(R"({{ "season": {} }})", season));
        Service<HeroTrackManager>().SetUp();
    };
    SaveStore::Delete("hero_track_points");  // as in saves from before the first season
    world.Restart();
    EXPECT_EQ(HeroTrackManager::GetPoints(HeroId::Lamplighter), 20);
    begin(2);
    EXPECT_EQ(HeroTrackManager::GetPoints(HeroId::Lamplighter), 0);
    EXPECT_EQ(GameDataManager::GetBestKind().second, 20) << "only the tracks begin anew";
    EXPECT_EQ(HeroTrackManager::GetSlotState(HeroId::Lamplighter, 1), HeroTrackManager::Locked);
    EXPECT_EQ(HeroTrackManager::GetDailyState(), HeroTrackManager::Daily::Waits);
    EXPECT_FALSE(GameDataManager::RaiseRecord(HeroId::Lamplighter, 5));
    world.Restart();
    begin(2);
    EXPECT_EQ(HeroTrackManager::GetSlotState(HeroId::Lamplighter, 1), HeroTrackManager::Claimable);
}
