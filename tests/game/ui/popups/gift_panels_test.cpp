#include "engine/base/clock.h"
#include "game/data/player/counter_store.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/names.h"
#include "game/services/ads/remote_config.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gifts/daily_sign_in_panel.h"
#include "game/ui/popups/gifts/free_reward_panel.h"
#include "game/ui/popups/gifts/grid_list_builder.h"
#include "game/ui/popups/gifts/level_reward_road.h"
#include "game/ui/popups/gifts/task_panel.h"
#include "game/ui/popups/rewards/reward_list_view.h"
#include "tests/game/skip_time.h"
#include "tests/test_world.h"

namespace {
class GiftPanelsTest : public testing::Test {
protected:
    template <class Panel>
    Panel& Open(PanelId id) {
        auto& panel = PanelManager::PushPanel<Panel>(id);
        world.Run(0.6s);
        return panel;
    }
    static Button& Find(const std::string& button) {  // of the top panel
        return *PanelManager::Top()->content->Find(button)->Get<Button>();
    }
    void Press(const std::string& button) {
        world.Click(Find(button));
        world.Run(0.5s);
    }
    static std::vector<std::int64_t> Wealth() {
        std::vector<std::int64_t> all = {std::ssize(EquipData::ListItems({}))};
        for (const auto& [item, row] : DataTable<ItemRow>::get_Rows()) all.push_back(Balance(item));
        return all;
    }
    // A finger that trembles: both taps come before the next frame.
    void TakeTwice(const std::string& button) {
        const Ref<Button> pressed = Find(button);
        const auto before = Wealth();
        world.Click(*pressed);
        const auto once = Wealth();
        EXPECT_NE(once, before) << button;
        world.Click(*pressed);
        EXPECT_EQ(Wealth(), once) << button;
        world.Run(0.5s);
        if (PanelManager::Top<RewardListView>()) PanelManager::PopPanel();
    }
    void LookOnPastMidnight() { SkipTime(CounterStore::SecondsUntilNextDay() + 1); }
    static void FinishTasks() {
        for (const auto& [id, state] : Tasks::GetDailyTasks()) {
            const DailyTaskRow& row = *DataTable<DailyTaskRow>::Get(id);
            DayCounterKeys::Add(row.counter, row.target);
        }
    }
    static std::size_t CountObjects(const GameObject& object) {
        std::size_t count = 1;
        for (const auto& child : object.Children()) count += CountObjects(*child);
        return count;
    }

    TestWorld world;
};
}

TEST_F(GiftPanelsTest, NineDaysAtHome) {
    for (int day = 1; day <= 9; ++day) {
        SCOPED_TRACE(day);
        const bool isFirstWeek = day <= 7;
        auto& calendar = Open<DailySignInPanel>(isFirstWeek ? PanelId::FirstWeek : PanelId::SignIn);
        EXPECT_EQ(calendar.today, (SignInDay{isFirstWeek ? day : day - 7, isFirstWeek, false, day - 1}));
        TakeTwice("Take");
        EXPECT_FALSE(PanelManager::Top());

        FinishTasks();
        Open<TaskPanel>(PanelId::Tasks);
        for (const char* task : {"0", "1", "2", "3", "4"}) TakeTwice(fmt::format("Today/Tasks/{}/Claim", task));
        for (const char* chest : {"0", "1", "2", "3"}) TakeTwice(fmt::format("Today/Activity/Chests/{}", chest));
        PanelManager::PopPanel();

        auto& free = Open<FreeRewardPanel>(PanelId::FreeGifts);
        for (const char* gift : {"0", "1", "2", "3", "4"}) TakeTwice(fmt::format("Gifts/{}/Take", gift));
        EXPECT_EQ(CountFreeGifts(), 0);

        if (day % 3 == 0) {  // midnight comes while he looks
            LookOnPastMidnight();
            world.Run(0.1s);
            EXPECT_FALSE(free.gifts[0].isTaken);
            PanelManager::PopPanel();
        } else {
            world.Run(0.02s);
            world.Restart();
            EXPECT_TRUE(GetSignInDay().isTaken);
            EXPECT_EQ(CountFreeGifts(), 0);
            EXPECT_EQ(DayCounterKeys::GetToday(Counter::ActivityPoints), 150);
            Service<Clock>().date += 86400;
            world.Restart();
        }
    }
}

TEST_F(GiftPanelsTest, WhoTapsFastHasAllFreeGiftsInTenSeconds) {
    Open<FreeRewardPanel>(PanelId::FreeGifts);
    int taps = 0;
    for (int gift = 0; gift < 5; ++gift) {
        world.Click(Find(fmt::format("Gifts/{}/Take", gift)));
        for (; PanelManager::Top<RewardListView>(); ++taps) {
            world.Click(*PanelManager::Top()->gameObject.Get<Button>());
            world.Run(0.12s);
        }
    }
    EXPECT_EQ(CountFreeGifts(), 0);
    EXPECT_LT(taps, 10 / 0.12);
}

TEST_F(GiftPanelsTest, FreeGiftsHaveOtherNamesOnHolidays) {
    auto& free = Open<FreeRewardPanel>(PanelId::FreeGifts);
    const auto shown = [&](const char* label) { return free.content->Find(label)->Get<Text>()->text; };
    EXPECT_EQ(shown("Gifts/0/Name"), "Pocket money");
    free.occasion = "_holiday";
    world.Run(0.1s);
    EXPECT_EQ(shown("Title"), "Happy holidays");
    EXPECT_EQ(shown("Gifts/0/Name"), "Sweets money");
    EXPECT_EQ(CounterStore::DaysRecorded(Counters::freeGifts), 1);
}

TEST_F(GiftPanelsTest, NewTasksComeAtMidnight) {
    FinishTasks();
    auto& panel = Open<TaskPanel>(PanelId::Tasks);
    const int first = panel.tasks[0].id;
    EXPECT_EQ(panel.waitingToday, 5);
    LookOnPastMidnight();
    const auto before = Wealth();
    world.Click(Find("Today/Tasks/0/Claim"));  // too late
    EXPECT_EQ(Wealth(), before);
    world.Run(0.5s);
    EXPECT_EQ(panel.waitingToday, 0);
    EXPECT_TRUE(Tasks::GetDailyTasks().Find(panel.tasks[0].id));
    EXPECT_NE(panel.tasks[0].id, first);
}

TEST_F(GiftPanelsTest, OtherTasksCostMoreEachTime) {
    RemoteConfig::Get(1)->mode = 0;  // no videos, so it costs gems
    GameDataManager::AddGems(100, false);
    FinishTasks();
    auto& panel = Open<TaskPanel>(PanelId::Tasks);
    const GameObject& row = *panel.content->Find("Today/Tasks/0");
    const auto isUpToDate = [&] {
        return std::ranges::all_of(panel.tasks, [](const auto& each) { return Tasks::GetDailyTasks().Find(each.id); });
    };
    const struct {
        int gems;
        bool asks;
    } rerolls[] = {{10, false}, {10, true}, {20, true}};
    for (const auto& each : rerolls) {
        const int spent = DayCounterKeys::GetTotal(Counter::GemsSpent);
        world.Click(Find("Today/New"));
        EXPECT_EQ(bool(PanelManager::Top<MessagePopup>()), each.asks);
        if (each.asks) world.Click(Find("Buttons/Ok"));
        EXPECT_EQ(DayCounterKeys::GetTotal(Counter::GemsSpent) - spent, each.gems);
        EXPECT_FALSE(isUpToDate());  // paid and drawn; the old ones are still on their way out
        EXPECT_FALSE(panel.canReroll);
        world.Run(2s);
        EXPECT_TRUE(isUpToDate());
        EXPECT_EQ(row.transform.localPosition.x, 0);
    }
    EXPECT_FALSE(panel.canReroll);
    EXPECT_EQ(panel.rerollsLeft, 0);
    EXPECT_EQ(panel.points, 150);  // of those that were done
}

TEST_F(GiftPanelsTest, AchievementsBeginWithThoseThatWait) {
    DayCounterKeys::Add(Counter::Salvages, 20);
    auto& panel = Open<TaskPanel>(PanelId::Tasks);
    Press("Pages/Achievements");
    Press("Achievements/Categories/2");
    EXPECT_EQ(panel.waitingAchievements, 1);
    EXPECT_EQ(panel.achievements[0].name, "Nothing is wasted 1");
    EXPECT_EQ(panel.achievements[0].about, "Take 5 pieces apart");
    TakeTwice("Achievements/List/Items/0/Claim");
    EXPECT_EQ(panel.achievements[0].name, "Nothing is wasted 2");  // it waits, too
    TakeTwice("Achievements/List/Items/0/Claim");
    EXPECT_EQ(panel.waitingAchievements, 0);
}

TEST_F(GiftPanelsTest, APopupKnowsWhatWaits) {
    while (GameDataManager::get_Instance().playerLevel.Value().level < 3) GameDataManager::AddExperience(50);
    ClaimLevel(2);
    ConfigTableLoader::AddEntry(GameMode::Hard, 2, HeroId::Smith, 1000, 7);
    for (const PanelId id : {PanelId::LevelReward, PanelId::Meeples}) {
        Open<BasePanel>(id);
        TakeTwice("Take");
        EXPECT_FALSE(PanelManager::Top());
    }
    EXPECT_EQ(GameDataManager::GetGems(), 16);
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::Meeple), 30);
}

TEST_F(GiftPanelsTest, TheRoadLeadsThroughAllLevelsThatWait) {
    while (GameDataManager::get_Instance().playerLevel.Value().level < 5) GameDataManager::AddExperience(50);
    auto& road = Open<LevelRewardRoad>(PanelId::LevelRoad);
    EXPECT_TRUE(road.isWalking);
    world.Run(8s);
    EXPECT_FALSE(road.isWalking);
    EXPECT_EQ(std::ranges::count(road.levels, true, &LevelGift::isClaimed), 4);
    EXPECT_EQ(GameDataManager::GetGems(), 16);
    EXPECT_EQ(GameDataManager::FindPendingLevelReward(), nullptr);
    Press("GoOn");
    EXPECT_FALSE(Open<LevelRewardRoad>(PanelId::LevelRoad).isWalking);
}

TEST_F(GiftPanelsTest, WhoHasJoinedIsStillSeenOnTheRoad) {
    GameDataManager::AddExperience(100'000'000);
    const auto seen = [] { return LevelGift::Of(*TableRegistry<LevelRewardRecord>::Get(20)).cell.name; };
    EXPECT_EQ(seen(), "Jester");
    ClaimLevel(20);
    EXPECT_EQ(seen(), "Jester");
}

TEST_F(GiftPanelsTest, MilestonesFollowEachOther) {
    GameDataManager::RecordLevelProgress(1, 12, GameMode::Adventure);
    auto& panel = Open<GridListBuilder>(PanelId::Milestones);
    for (const int room : {5, 10}) {
        EXPECT_EQ(panel.shown.stage, room);
        TakeTwice("Take/Claim");
    }
    EXPECT_EQ(panel.shown.stage, 20);
    EXPECT_TRUE(panel.shown.isAhead);
    PanelManager::PopPanel();
    EXPECT_EQ(Open<GridListBuilder>(PanelId::Milestones).shown.stage, 20);
    PanelManager::PopPanel();

    GameDataManager::RecordLevelProgress(1, 30, GameMode::Adventure);
    Open<GridListBuilder>(PanelId::Milestones).Next();  // nobody has to go in order
    world.Run(0.5s);
    TakeTwice("Take/Claim");
    PanelManager::PopPanel();
    EXPECT_EQ(Open<GridListBuilder>(PanelId::Milestones).shown.stage, 20);
}

TEST_F(GiftPanelsTest, OpeningAgainMakesNothing) {
    using enum PanelId;
    for (const PanelId id : {Tasks, FirstWeek, FreeGifts, LevelReward, LevelRoad, Milestones, Meeples}) {
        std::vector<std::size_t> objects;
        for (int visit = 0; visit < 2; ++visit) {
            Open<BasePanel>(id);
            objects.push_back(CountObjects(world.Root()));
            PanelManager::PopPanel();
            world.Run(0.3s);
        }
        EXPECT_EQ(objects[0], objects[1]) << static_cast<int>(id);
    }
}
