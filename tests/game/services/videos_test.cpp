#include "engine/base/clock.h"
#include "game/combat/hero/player_controller.h"
#include "game/data/player/counter_store.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "game/services/ads/remote_config.h"
#include "game/services/sdk_callbacks.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gifts/task_panel.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/run/revive_panel.h"
#include "game/ui/popups/services/ad_show.h"
#include "tests/game/skip_time.h"
#include "tests/test_world.h"

namespace {
// The whole way, from a button in the game through the publisher's library and back.
class VideosTest : public testing::Test {
protected:
    void SetUp() override { world.Run(2s); }  // the first videos are there
    void Ask() {
        RewardVideoOffer::Start(
            {}, "task_again", [&] { ++prizes; }, [&] { ++failures; });
    }
    bool IsShown() { return bool(world.Root().GetInChildren<AdShow>()); }

    TestWorld world{Stage::Settings{.asset = "scenes/gallery.json", .withLibrary = true}};
    int prizes = 0, failures = 0;
};
}

TEST_F(VideosTest, WhoWatchesToTheEndHasThePrizeOnce) {
    Ask();
    Ask();  // a second, quick tap
    while (!IsShown()) world.Run(0.02s);
    const double before = Service<Clock>().date;
    world.Run(11s);
    EXPECT_EQ(prizes, 0);
    world.Run(2s);
    EXPECT_FALSE(IsShown());
    EXPECT_EQ(prizes, 1);
    EXPECT_EQ(failures, 1);
    EXPECT_EQ(DayCounterKeys::GetTotal(Counter::AdsWatched), 1);
    EXPECT_GT(Service<Clock>().date, before + 10);
}

TEST_F(VideosTest, TheGameStandsStillMeanwhile) {
    int ticks = 0;
    bool isDue = false;
    PerFrameCallbacker::AddTimer(
        {}, [&] { isDue = true; }, false, 5);
    PerFrameCallbacker::AddFrameTask("count", [&] { ++ticks; });
    Ask();
    while (!IsShown()) world.Run(0.02s);
    ticks = 0;
    world.Run(6s);
    EXPECT_EQ(ticks, 0);
    world.The<AdShow>().Close();
    world.Run(1s);
    EXPECT_FALSE(isDue);
    EXPECT_EQ(prizes, 0);
    EXPECT_EQ(failures, 1);
    world.Run(5s);
    EXPECT_TRUE(isDue);

    Ask();  // and the next one, which shows something else, comes to its end
    while (!IsShown()) world.Run(0.02s);
    EXPECT_EQ(world.The<AdShow>().number, 2);
    world.Run(15s);
    EXPECT_EQ(prizes, 1);
}

TEST_F(VideosTest, NobodyClosesItBeforeItCanBeSeen) {
    const auto tapClose = [&] { world.Play("tap 360 120; run 0.1"); };
    Ask();
    while (!IsShown()) world.Run(0.02s);
    tapClose();  // the second of two quick taps on the offer
    EXPECT_TRUE(IsShown());
    world.Run(1s);
    tapClose();
    EXPECT_FALSE(IsShown());
}

TEST_F(VideosTest, TwoQuickTapsCloseItAndNothingElse) {
    GameObject& below = world.SpawnJson(R"({ "Canvas": { "order": 9 }, "children": { "Button": {
        "RectTransform": { "sizeDelta": [720, 1280] }, "Image": {}, "Button": {} } } })");
    int clicks = 0;
    below.GetInChildren<Button>()->onClick.Add({}, [&] { ++clicks; });
    Ask();
    while (!IsShown()) world.Run(0.02s);
    world.Run(1s);
    const auto tap = [&] { world.Play("tap 360 120; run 0.1"); };
    tap();
    EXPECT_FALSE(IsShown());
    tap();
    EXPECT_EQ(clicks, 0);
    world.Run(0.5s);
    tap();
    EXPECT_EQ(clicks, 1);
}

TEST_F(VideosTest, AShowCanBeTheLastThing) {
    Ask();
    while (!IsShown()) world.Run(0.02s);
    world.Restart();  // the window is closed
    world.Run(1s);
    EXPECT_FALSE(IsShown());
    EXPECT_EQ(prizes, 0);
}

TEST_F(VideosTest, OneForOtherTasksLeavesThoseOfTheNextDayAlone) {
    for (const bool isLate : {true, false}) {
        PanelManager::PushPanel<TaskPanel>(PanelId::Tasks).OnRerollClicked();
        while (!IsShown()) world.Run(0.02s);
        if (isLate) SkipTime(CounterStore::SecondsUntilNextDay() + 1);
        world.Run(13s);
        EXPECT_FALSE(IsShown());
        ASSERT_EQ(Tasks::CountRerollsLeft(), isLate ? 3 : 2);
        PanelManager::PopAll();
    }
}

// The hero has fallen, and a press on the button with the film gets him up.
TEST(ReviveVideo, LeavesAsMuchTimeAsThereWas) {
    TestWorld world{Stage::Settings{.asset = "scenes/run.json", .withLibrary = true}};
    world.Run(2s);
    GameDataManager::get_Instance().startsByHero.Value()[2] = 6;
    GameDataManager::get_Instance().startsByHero.Save();
    const auto fall = [&] {
        Hero().Die();
        Hero().AfterDeath();
        world.Run(0.4s);
        return PanelManager::Top<RevivePanel>();
    };
    while (!fall()->hasVideo) Hero().Revive(), PanelManager::PopPanel(), GameRoot::get_Instance().revivesLeft = 1;
    const auto watch = [&](std::chrono::duration<double> time) {
        PanelManager::Top<RevivePanel>()->OnVideoClicked();
        while (!world.Root().GetInChildren<AdShow>()) world.Run(0.02s);
        world.Run(time);
    };
    world.Run(2s);
    const int seconds = PanelManager::Top<RevivePanel>()->seconds;
    watch(8s);
    world.The<AdShow>().Close();
    world.Run(0.5s);
    ASSERT_TRUE(PanelManager::Top<RevivePanel>());
    EXPECT_EQ(PanelManager::Top<RevivePanel>()->seconds, seconds);
    EXPECT_TRUE(Hero().dead);
    world.Run(1s);
    EXPECT_EQ(PanelManager::Top<RevivePanel>()->seconds, seconds - 1);
    watch(12.5s);
    EXPECT_FALSE(Hero().dead);
    EXPECT_FALSE(PanelManager::Top());
}
