/*
 * Moves a simulated clock across midnight, over days and backwards, and checks that counts belong
 * to their day while recorded days add up.
 */
#include "tests/game/time_world.h"

TEST(CounterStore, BeginsAnewEveryDay) {
    TimeWorld world;
    CounterStore::Add("video", 2);
    CounterStore::Add("video", 1);
    EXPECT_TRUE(CounterStore::RecordDay("sign-in"));
    EXPECT_FALSE(CounterStore::RecordDay("sign-in"));
    world.LeaveAlone(3600);
    EXPECT_EQ(CounterStore::Get("video"), 3);
    // 0 means that today is already recorded; otherwise it is one more than the days recorded so
    // far.
    EXPECT_EQ(CounterStore::NextDayIndex("sign-in"), 0);

    world.Run(11 * 3600);  // midnight
    EXPECT_EQ(CounterStore::Get("video"), 0);
    world.LeaveAlone(2 * 86'400);
    EXPECT_EQ(CounterStore::NextDayIndex("sign-in"), 2);
    EXPECT_TRUE(CounterStore::RecordDay("sign-in"));
    EXPECT_EQ(CounterStore::DaysRecorded("sign-in"), 2);
    EXPECT_EQ(CounterStore::DaysSinceFirst("sign-in"), 4);

    // Back on the first day, its count of 3 and its sign-in are still there.
    world.LeaveAlone(-3 * 86'400);  // the service had been wrong
    EXPECT_EQ(CounterStore::Get("video"), 3);
    EXPECT_FALSE(CounterStore::RecordDay("sign-in"));
    CounterStore::ResetToday("video");
    EXPECT_EQ(CounterStore::Get("video"), 0);
    // Two results in one number: index 1 and 0 days for a name that was never recorded.
    EXPECT_EQ(CounterStore::NextDayIndex("never") * 10 + CounterStore::DaysSinceFirst("never"), 10);
}
