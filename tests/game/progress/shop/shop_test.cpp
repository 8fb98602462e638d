#include "engine/base/assets.h"
#include "game/data/player/counter_store.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/item_ids.h"
#include "game/progress/reward_grant.h"
#include "game/progress/shop/gem_exchange.h"
#include "game/progress/shop/shop_chests.h"
#include "game/progress/shop/shop_products.h"
#include "game/progress/shop/timed_offer.h"
#include "tests/game/skip_time.h"
#include "tests/test_world.h"

namespace {
class ShopTest : public testing::Test {
protected:
    ShopTest() { world.Run(0.02s); }
    void Pass(double seconds) {
        SkipTime(seconds);
        world.Run(0.04s);
    }
    void PassDays(int days) { Pass(days * 86400.0); }
    static void HaveGems(int gems) { GameDataManager::AddGems(gems - GameDataManager::GetGems(), false); }
    static std::vector<int> Offered() {
        std::vector<int> all;
        for (const auto& [id, row] : DataTable<ProductRow>::get_Rows())
            if (id < ShopProductId::GemPack && IsOffered(id)) all.push_back(id);
        return all;
    }

    TestWorld world;
};
}

TEST_F(ShopTest, HasMoreForWhoeverHasSeenMore) {
    using namespace ShopProductId;
    EXPECT_EQ(Offered(), (std::vector<int>{StarterPack, NoAds}));
    HaveGems(5000);
    EXPECT_TRUE(BuyShopProduct(StarterPack));
    EXPECT_FALSE(BuyShopProduct(StarterPack));
    DayCounterKeys::Add(Counter::GearGained);
    GameDataManager::AddIdExperience(HeroId::Smith, 1000);
    EXPECT_EQ(Offered(), (std::vector<int>{TravellersPack, WorkshopBox, SmithSecret, NoAds, GearBoxOfTier + 1}));
    for (const int each : Offered()) EXPECT_TRUE(BuyShopProduct(each)) << each;
    world.Restart();
    EXPECT_EQ(Offered(), (std::vector<int>{RoyalPack, WorkshopBox}));
    GameDataManager::get_Instance().playerLevel = PlayerLevelState{.level = 10};
    EXPECT_TRUE(IsOffered(GearBoxOfTier + 2));
}

TEST_F(ShopTest, PaysTheFirstTimeDifferently) {
    GameDataManager::AddCoins(24000, false);
    EXPECT_EQ(BuyShopProduct(ShopProductId::GemPack + 1)->at(0).count, 120);
    EXPECT_EQ(BuyShopProduct(ShopProductId::GemPack + 1)->at(0).count, 60);
    EXPECT_FALSE(BuyShopProduct(ShopProductId::GemPack + 1));
    EXPECT_EQ(GameDataManager::GetGems(), 180);
    const int first = GetProductPrice(ShopProductId::WorkshopBox).count;
    EXPECT_TRUE(BuyShopProduct(ShopProductId::WorkshopBox));
    EXPECT_GT(GetProductPrice(ShopProductId::WorkshopBox).count, first);
}

TEST_F(ShopTest, SellsNothingThatThePlayerHas) {
    HaveGems(5000);
    GameDataManager::ClaimKind(1003);
    RewardEntry stargazer{{}, RewardKind::Privilege, 113, 1};
    GrantRewards({stargazer});
    EXPECT_FALSE(BuyShopProduct(ShopProductId::SmithSecret));
    EXPECT_FALSE(BuyShopProduct(ShopProductId::StargazerOffer));
    EXPECT_FALSE(BuyProduct({{{}, RewardKind::Gems, 0, 10}, {stargazer}}));
    EXPECT_EQ(GameDataManager::GetGems(), 5000);
}

TEST_F(ShopTest, TheOakChestIsFreeTenTimesADay) {
    for (int day = 0; day < 2; ++day) {
        for (int i = 0; i < 10; ++i) {
            EXPECT_EQ(GetChestWait(ChestKind::Oak), 0);
            EXPECT_EQ(GrantFreeOpen(ChestKind::Oak).size(), 1);
            EXPECT_TRUE(GrantFreeOpen(ChestKind::Oak).empty());
            if (i < 9) Pass(180);
        }
        Pass(180);
        EXPECT_EQ(GetChestWait(ChestKind::Oak), CounterStore::SecondsUntilNextDay() + 1);
        Pass(CounterStore::SecondsUntilNextDay() + 1);
    }
    EXPECT_EQ(DayCounterKeys::GetTotal(Counter::BoxesOpened), 20);
}

TEST_F(ShopTest, BetterChestsAreSoonFreeAndThenRarely) {
    BeginChestTimers();
    EXPECT_TRUE(GrantFreeOpen(ChestKind::Plum).empty());
    Pass(181);
    EXPECT_FALSE(GrantFreeOpen(ChestKind::Plum).empty());
    EXPECT_TRUE(GrantFreeOpen(ChestKind::Royal).empty());
    Pass(181);
    EXPECT_FALSE(GrantFreeOpen(ChestKind::Royal).empty());
    BeginChestTimers();
    PassDays(1);
    EXPECT_EQ(GetChestWait(ChestKind::Plum), 0);
    EXPECT_NEAR(GetChestWait(ChestKind::Royal), 2 * 86400, 2);
    world.Restart();
    EXPECT_NEAR(GetChestWait(ChestKind::Royal), 2 * 86400, 2);
}

TEST_F(ShopTest, ChestsCostGemsByThePlayersLevel) {
    HaveGems(1440 + 159);
    EXPECT_EQ(OpenChest(ChestKind::TenRoyal)->size(), 10);
    EXPECT_FALSE(OpenChest(ChestKind::Royal));
    EXPECT_EQ(GameDataManager::GetGems(), 159);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::BoxesOpened), 10);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::BoxesKind2), 10);
    GameDataManager::get_Instance().playerLevel = PlayerLevelState{.level = 25};
    EXPECT_EQ(GetChestPrice(ChestKind::TenRoyal), 9 * GetChestPrice(ChestKind::Royal));
    EXPECT_EQ(GetChestPrice(ChestKind::Royal), 220);
}

TEST_F(ShopTest, AnEmptyChestCostsNothing) {
    Service<Assets>().Add("tables/chests.json", R"({"2": {"prices": [60]}, "4": {}})");  // of newer data
    DataTable<ChestRow>::Load("chests");
    world.Log();
    HaveGems(1000);
    EXPECT_THROW(OpenChest(ChestKind::Plum), std::exception);
    EXPECT_THROW(GrantFreeOpen(ChestKind::Plum), std::exception);
    EXPECT_THROW(BuyShopProduct(ShopProductId::RoadGearOffer), std::exception);
    EXPECT_EQ(GameDataManager::GetGems(), 1000);
    EXPECT_EQ(GetChestWait(ChestKind::Plum), 0) << "the free one waits for a mended table";
}

TEST_F(ShopTest, TheMonthCardHasAGiftOnEachOfThirtyDays) {
    EXPECT_FALSE(ActivityCalendar::Buy());
    EXPECT_TRUE(ActivityCalendar::ClaimGift().empty());
    EXPECT_FALSE(StartupFlags::AnyShown());
    HaveGems(ActivityCalendar::GetCard().price);
    EXPECT_EQ(ActivityCalendar::Buy()->size(), 4);
    EXPECT_EQ(GameDataManager::GetGems(), 500);
    EXPECT_EQ(GameDataManager::GetEnergy().get_Max(), 40);
    int gifts = 0;
    for (int day = 0; day < 40; ++day, PassDays(1)) {
        EXPECT_EQ(ActivityCalendar::RemainingDays(), std::max(30 - day, 0));
        for (int i = 0; i < 2; ++i) gifts += !ActivityCalendar::ClaimGift().empty();
    }
    EXPECT_EQ(gifts, 30);
    EXPECT_EQ(GameDataManager::GetGems(), 500 + 30 * 88);
    EXPECT_EQ(GameDataManager::GetEnergy().get_Max(), 20);
    EXPECT_TRUE(StartupFlags::AnyShown());

    GrantRewards({{{}, RewardKind::Privilege, monthCard, 1}});
    EXPECT_EQ(ActivityCalendar::RemainingDays(), 30);
    PassDays(9);
    ActivityCalendar::Buy();
    EXPECT_EQ(ActivityCalendar::RemainingDays(), 51);
}

TEST_F(ShopTest, GemsBecomeCoinsDiceAndEnergy) {
    HaveGems(50 + 25 + 100 + 149);
    EXPECT_TRUE(ExchangeGems(1));
    EXPECT_TRUE(ExchangeGems(4));
    EXPECT_EQ(GameDataManager::GetCoins(), 2500);
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::Die), 50);
    const RefillRow &paid = DataTable<RefillRow>::Need(1), &video = DataTable<RefillRow>::Need(2);
    const int energy = GameDataManager::GetEnergy().get_Value();
    EXPECT_TRUE(RefillEnergy(paid));
    EXPECT_FALSE(RefillEnergy(paid));  // the second one costs 150
    EXPECT_FALSE(ExchangeGems(3));
    EXPECT_EQ(GameDataManager::GetGems(), 149);
    int videos = 0;
    while (RefillEnergy(video)) ++videos;
    EXPECT_EQ(videos, 4);
    EXPECT_EQ(GameDataManager::GetEnergy().get_Value(), energy + 20 + 4 * 5);
    PassDays(1);
    EXPECT_EQ(GetRefillPrice(paid), 100);
    EXPECT_EQ(CountRefillsLeft(video), 4);
}

TEST_F(ShopTest, OffersComeEveryTwoHoursForOne) {
    using namespace ShopProductId;
    EXPECT_FALSE(TimedOffer::Current());
    GameDataManager::get_Instance().playerLevel = PlayerLevelState{.level = 2};
    const auto round = [&] {
        std::vector<int> seen;
        for (int i = 0; i < 16; ++i, Pass(3601))
            if (const auto offer = TimedOffer::Current()) {
                seen.push_back(*offer);
                EXPECT_TRUE(TimedOffer::IsNew());
                TimedOffer::MarkSeen();
            }
        return seen;
    };
    // The player begins with the lamplighter.
    EXPECT_EQ(round(),
              (std::vector<int>{NoAdsOffer, StargazerOffer, RoadGearOffer, EpicOffer, RoyalOffer, JesterOffer}));
    PassDays(2);
    HaveGems(5000);
    EXPECT_EQ(TimedOffer::Current(), NoAdsOffer);
    EXPECT_TRUE(TimedOffer::Buy(NoAdsOffer));
    EXPECT_FALSE(TimedOffer::Current());
    GameDataManager::UnlockRecord(HeroId::Stargazer);
    Pass(3601);
    EXPECT_EQ(TimedOffer::Current(), RoadGearOffer);
    EXPECT_TRUE(TimedOffer::Buy(RoadGearOffer));
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::BoxesKind2), 10);
    EXPECT_FALSE(TimedOffer::Current());
    Pass(3601);
    world.Restart();
    world.Run(0.02s);
    EXPECT_EQ(TimedOffer::Current(), EpicOffer);
    EXPECT_GT(TimedOffer::SecondsLeft(EpicOffer), 3500);
}

// What one bad entry of newer data leaves.
TEST_F(ShopTest, TheFirstChestOpensWithoutWhatItPromises) {
    constexpr int lantern = 1;
    auto& chest = const_cast<ChestRow&>(DataTable<ChestRow>::Need(1));
    std::erase_if(chest.freeRewards, [](const RewardEntry& each) { return each.id == lantern; });
    EXPECT_EQ(GrantFreeOpen(ChestKind::Oak).size(), 1u);
}

TEST_F(ShopTest, NobodyPaysForAProductThatHoldsNothing) {
    using namespace ShopProductId;
    HaveGems(5000);
    const_cast<ProductRow&>(DataTable<ProductRow>::Need(StarterPack)).contents.clear();
    EXPECT_EQ(Offered(), std::vector<int>{NoAds});
    EXPECT_FALSE(BuyShopProduct(StarterPack));
    EXPECT_EQ(GameDataManager::GetGems(), 5000);
}
