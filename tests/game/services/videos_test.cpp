#include "engine/base/clock.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/progress/day_counter_keys.h"
#include "game/services/ads/remote_config.h"
#include "game/services/sdk_callbacks.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/services/ad_show.h"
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

    Ask();  // and the next one comes to its end
    world.Run(15s);
    EXPECT_EQ(prizes, 1);
}

TEST_F(VideosTest, AShowCanBeTheLastThing) {
    Ask();
    while (!IsShown()) world.Run(0.02s);
    world.Restart();  // the window is closed
    world.Run(1s);
    EXPECT_FALSE(IsShown());
    EXPECT_EQ(prizes, 0);
}
