#include "game/progress/gathering.h"
#include "game/data/player/counter_store.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "tests/game/skip_time.h"
#include "tests/test_world.h"

namespace {
class GatheringTest : public testing::Test {
protected:
    GatheringTest() {
        ConfigTableLoader::CompleteLevel(1);
        ConfigTableLoader::CompleteLevel(2);
        world.Run(0.02s);  // then the time is known
    }
    void Pass(std::chrono::duration<double> time) {
        SkipTime(time.count());
        world.Run(0.04s);
    }

    TestWorld world;
    const int hero = HeroId::Lamplighter;
};
}

TEST_F(GatheringTest, AHeroGoesAndComesBackWhileTheGameIsClosed) {
    EXPECT_FALSE(Gathering::Send(1, HeroId::Jester));  // who isn't there
    EXPECT_FALSE(Gathering::Send(3, hero));            // closed
    EXPECT_TRUE(Gathering::Send(1, hero));
    EXPECT_FALSE(Gathering::Send(1, hero) || Gathering::Send(2, hero));
    EXPECT_TRUE(Gathering::Unpack(1).empty());
    world.Restart();
    EXPECT_TRUE(Gathering::IsOut(hero));
    Pass(31min);
    EXPECT_EQ(Gathering::CountBack(), 1);
    const std::int64_t coins = GameDataManager::GetCoins();
    EXPECT_FALSE(Gathering::Unpack(1).empty());
    EXPECT_GT(GameDataManager::GetCoins(), coins);
    EXPECT_TRUE(Gathering::Unpack(1).empty());  // only once
    EXPECT_FALSE(Gathering::IsOut(hero) || Gathering::CountBack() > 0);
    EXPECT_EQ(Gathering::SendsLeft(1), Gathering::sendsADay - 1);
}

TEST_F(GatheringTest, CallingHimBackCostsTwoGemsForEachMinute) {
    Gathering::Send(1, hero);
    Pass(60s);
    EXPECT_EQ(Gathering::CallBackPrice(1), 2 * 28);
    GameDataManager::AddGems(55, false);
    EXPECT_FALSE(Gathering::CallBack(1));
    GameDataManager::AddGems(1, false);
    EXPECT_TRUE(Gathering::CallBack(1));
    world.Run(0.04s);
    EXPECT_EQ(GameDataManager::GetGems(), 0);
    EXPECT_EQ(Gathering::Get(1)->state, TimedSlotRecord::Ready);
    EXPECT_FALSE(Gathering::CallBack(1));
    for (int day = 0; day < 2; ++day) {
        for (; Gathering::SendsLeft(1) > 0; Gathering::Unpack(1)) {
            Gathering::Unpack(1);
            ASSERT_TRUE(Gathering::Send(1, hero));
            Pass(31min);
        }
        EXPECT_FALSE(Gathering::Send(1, hero));  // enough for today
        Pass(24h);
    }
}

TEST_F(GatheringTest, WhoeverFoundNothingInBadDataWaitsForBetter) {
    Gathering::Send(1, hero);
    Pass(31min);
    auto& place = const_cast<TimedSlotRow&>(DataTable<TimedSlotRow>::Need(1));
    const TimedSlotRow good = place;
    place.coinRange = place.dropCountRange = place.equipTypeCountRange = place.item8Range = {};
    EXPECT_TRUE(Gathering::Unpack(1).empty());
    place = good;
    EXPECT_FALSE(Gathering::Unpack(1).empty());
}
