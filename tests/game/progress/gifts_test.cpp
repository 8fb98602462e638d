#include "game/progress/gifts.h"
#include "engine/base/clock.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/item_ids.h"
#include "game/progress/shop/price.h"
#include "game/progress/tasks.h"
#include "tests/test_world.h"

namespace {
class GiftsTest : public testing::Test {
protected:
    void Sleep(int days = 1) {
        world.Run(0.02s);
        Service<Clock>().date += days * 86400;
        world.Restart();
    }
    static int Pieces() { return static_cast<int>(EquipData::ListItems({}).size()); }
    // What a claim changes, in the order of `items`; gear is the last one.
    static std::vector<std::int64_t> Gain(const std::function<void()>& claim) {
        constexpr int items[] = {ItemIds::Coins,  ItemIds::Gems, ItemIds::Energy,
                                 ItemIds::Ticket, ItemIds::Wick, ItemIds::Die};
        std::vector<std::int64_t> before, gain;
        for (const int each : items) before.push_back(Balance(each));
        before.push_back(Pieces());
        claim();
        for (std::size_t i = 0; i < std::size(items); ++i) gain.push_back(Balance(items[i]) - before[i]);
        gain.push_back(Pieces() - before.back());
        return gain;
    }

    TestWorld world;
};
using Gained = std::vector<std::int64_t>;
}

TEST_F(GiftsTest, EachDayHasItsOwn) {
    constexpr auto none = 0;
    const Gained nothing(7, none);
    const Gained coins = {1000, 0, 0, 0, 0, 0, 0}, chest = {0, 0, 0, 0, 0, 0, 1}, wicks = {0, 0, 0, 0, 2, 0, 0};
    const auto gems = [](int count) { return Gained{0, count, 0, 0, 0, 0, 0}; };
    const auto tickets = [](int count) { return Gained{0, 0, 0, count, 0, 0, 0}; };
    const Gained days[] = {coins,      chest,     wicks, gems(100),  chest, gems(200), chest,   chest, gems(50),
                           tickets(1), gems(100), chest, tickets(3), chest, chest,     gems(50)};  // and so on
    int day = 0;
    for (const Gained& each : days) {
        EXPECT_EQ(GetSignInDay().number, day % 7 + 1);
        EXPECT_EQ(GetSignInDay().isFirstWeek, day < 7);
        EXPECT_EQ(Gain(ClaimDay), each) << day;
        world.Run(0.02s);
        world.Restart();
        EXPECT_EQ(Gain(ClaimDay), nothing) << day;
        EXPECT_EQ(GetSignInDay().number, day % 7 + 1);
        Sleep(++day == 3 ? 5 : 1);  // nobody misses a day
    }
}

TEST_F(GiftsTest, FreeOnesComeOnceADay) {
    EXPECT_EQ(CountFreeGifts(), 5);
    const auto take = [] {
        for (int id = 100; id <= 105; ++id) ClaimFreeGift(id);
    };
    GameDataManager::GetEnergy().TrySpend(20);
    const Gained all = {1000, 50, 60, 0, 0, 60, 2};
    EXPECT_EQ(Gain(take), all);
    EXPECT_EQ(Gain(take), Gained(7, 0));
    EXPECT_EQ(CountFreeGifts(), 0);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::FreeRewardGrants), 5);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::BoxesOpened), 2);  // a chest is a chest, also for tasks
    Sleep();
    EXPECT_EQ(Gain(take), all);
}

TEST_F(GiftsTest, LevelsPayOrOpenSomething) {
    GameDataManager::AddExperience(100'000'000);
    const auto claim = [](int level) { return Gain([=] { ClaimLevel(level); }); };
    EXPECT_EQ(claim(1), Gained(7, 0));
    EXPECT_EQ(GameDataManager::FindPendingLevelReward()->data->id, 2);

    EXPECT_FALSE(GameDataManager::HasFlag(Opened::UpgradesTab));
    claim(2);
    EXPECT_TRUE(GameDataManager::HasFlag(Opened::UpgradesTab));
    EXPECT_EQ(claim(3), (Gained{0, 16, 0, 0, 0, 0, 0}));
    EXPECT_EQ(claim(3), Gained(7, 0));
    EXPECT_EQ(claim(8), (Gained{0, 0, 0, 2, 0, 0, 0}));

    // The jester comes once; who has him already gets his price.
    auto& jester = *TableRegistry<LevelRewardRecord>::Get(20);
    EXPECT_EQ(claim(20), Gained(7, 0));
    EXPECT_TRUE(GameDataManager::HasIdInList(HeroId::Jester));
    EXPECT_EQ(claim(20), Gained(7, 0));
    jester.state = LevelRewardRecord::Reached;
    EXPECT_EQ(claim(20), (Gained{0, 1200, 0, 0, 0, 0, 0}));

    for (int level = 2; level <= 25; ++level) ClaimLevel(level);
    world.Run(0.02s);
    world.Restart();
    EXPECT_EQ(GameDataManager::FindPendingLevelReward(), nullptr);
}

TEST_F(GiftsTest, MilestonesPayByMode) {
    const auto claim = [](int id, GameMode mode) { return Gain([=] { ClaimMilestone(id, mode); })[0]; };
    EXPECT_EQ(claim(1, GameMode::Adventure), 0);  // not reached
    for (const GameMode mode : chapterModes) GameDataManager::RecordLevelProgress(1, 7, mode);
    EXPECT_EQ(claim(1, GameMode::Adventure), 300);
    EXPECT_EQ(claim(1, GameMode::Adventure), 0);
    EXPECT_EQ(claim(1, GameMode::Hard), 450);
    EXPECT_EQ(claim(1, GameMode::Heroic), 600);
    EXPECT_EQ(claim(1, GameMode::Endless), 0);
    EXPECT_EQ(claim(2, GameMode::Adventure), 0);
}

// The states of the first milestones: 0 unreached, 1 claimed, 2 reached.
TEST_F(GiftsTest, MilestonesShowWhatIsNearTheNextOne) {
    const struct {
        std::vector<int> states;
        std::vector<int> shown;
    } cases[] = {
        {{}, {1, 2}},
        {{1, 1, 2}, {2, 3, 4, 5}},
        {{2, 0, 2}, {1, 3, 4, 5}},
        {{1, 1, 1}, {2, 3, 4, 5}},
        {std::vector(42, 1), {41, 42}},
    };
    for (const auto& each : cases) {
        for (int id = 1; id <= 42; ++id) {
            MilestoneRecord& record = *ConfigTableLoader::GetMilestone(id, GameMode::Hard);
            record.state = id <= std::ssize(each.states) ? each.states[id - 1] : 0;
            record.Save();
        }
        std::vector<int> shown;
        for (const MilestoneRecord* record : ConfigTableLoader::CollectListWindow(GameMode::Hard))
            shown.push_back(record->data->id);
        EXPECT_EQ(shown, each.shown);
    }
}

TEST_F(GiftsTest, AHeroBringsMeeplesHomeOnce) {
    ConfigTableLoader::AddEntry(GameMode::Heroic, 2, HeroId::Smith, 1000, 7);
    const auto finish = ConfigTableLoader::FindPendingEntry();
    EXPECT_EQ(ClaimFinish(*finish).size(), 1u);
    EXPECT_EQ(ClaimFinish(*finish).size(), 0u);
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::Meeple), 40);
    EXPECT_FALSE(ConfigTableLoader::FindPendingEntry());
}

TEST_F(GiftsTest, TasksChangeThreeTimesADay) {
    const auto ids = [] {
        std::set<int> all;
        for (const auto& [id, state] : Tasks::GetDailyTasks()) all.insert(id);
        return all;
    };
    std::set<int> before = ids();
    EXPECT_TRUE(Tasks::Reroll());  // this one is paid by a video
    EXPECT_NE(ids(), before);
    before = ids();
    EXPECT_FALSE(Tasks::Reroll());  // no gems
    EXPECT_EQ(ids(), before);
    EXPECT_EQ(Tasks::CountRerollsLeft(), 2);
    GameDataManager::AddGems(100, false);
    EXPECT_TRUE(Tasks::Reroll());
    EXPECT_TRUE(Tasks::Reroll());
    EXPECT_FALSE(Tasks::Reroll());
    EXPECT_EQ(GameDataManager::GetGems(), 70);
    Sleep();
    EXPECT_EQ(Tasks::CountRerollsLeft(), 3);
}
