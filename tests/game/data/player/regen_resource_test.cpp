/*
 * Spends from resources that refill at fixed intervals and then moves the true time, the error of
 * the machine's date and the answers of the time service separately. A resource may grow on the
 * machine's date as a guess, or wait until a service has told the time. When the true time
 * arrives, the guess is corrected, and what was spent too early has to be earned back.
 */
#include "tests/game/time_world.h"

// Holds 20 and regains one in 720 s; the last argument makes it wait for a service. It is looked
// up at each call, so no reference is kept across LeaveAlone.
static RegenResource& Energy() { return RegenResourceRegistry::GetOrCreate({"energy", 20, 720, true}); }

TEST(RegenResource, RefillsWhileTheGameIsOff) {
    const struct {
        const char* rule;
        double secondsAway, deviceError;
        bool hasService;
        // From 5 left, 2.5 intervals give 7 and half an interval to go, 360 s. Being away for 60 s
        // leaves 660, however far the machine's date is off.
        int energy, toTheNext;  // after 15 of 20 were spent
    } cases[] = {
        {"one unit every 12 minutes", 2.5 * 720, 0, true, 7, 360},
        {"exactly one interval", 720, 0, true, 6, 720},
        {"never more than all", 1e6, 0, true, 20, 0},
        {"the machine was set forward", 60, 1e6, true, 5, 660},
        {"the machine was set back", 2.5 * 720, -1e6, true, 7, 360},
        {"nobody knows the time", 1e6, 1e6, false, 5, 720},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.rule);
        TimeWorld world;
        // More than there is gets refused whole, so the 15 below are still taken from 20.
        EXPECT_FALSE(Energy().TrySpend(21));
        EXPECT_TRUE(Energy().TrySpend(15));
        if (!each.hasService) world.answer = [](const std::string&) { return ""; };
        world.deviceError = each.deviceError;
        world.LeaveAlone(each.secondsAway);
        EXPECT_EQ(Energy().get_Value(), each.energy);
        EXPECT_EQ(Energy().RemainingSeconds(), each.toTheNext);
        EXPECT_EQ(Energy().IsWaitingForClock(), !each.hasService);
    }
}

TEST(RegenResource, GuessesOnlyUntilTheTimeIsKnown) {
    TimeWorld world;
    const RegenResourceDef chest{"chest", 3, 100};  // may use the machine's time
    RegenResourceRegistry::GetOrCreate(chest).Drain();
    world.answer = [](const std::string&) { return ""; };
    // The date is 200 s ahead, so two intervals of 100 s seem to have passed and 2 is shown as a
    // guess.
    world.deviceError = 200;
    world.LeaveAlone(0);
    RegenResource& same = *RegenResourceRegistry::Get("chest");
    EXPECT_EQ(same.get_Value(), 2);
    world.answer = nullptr;
    std::string seen;
    same.Subscribe({}, [&](RegenResource& each) { seen += std::to_string(each.get_Value()); });
    // Time for the service to answer: 20 frames of 0.2 s make 4 s. The guess is withdrawn in a
    // single notice with value 0, and 100 - 4 = 96 s remain.
    for (int frame = 0; frame < 20; ++frame) world.Run(0.2);
    EXPECT_EQ(seen, "0");
    EXPECT_EQ(same.RemainingSeconds(), 96);
}

TEST(RegenResource, StaysOwedWhenItGrewTooMuchAndWasSpent) {
    TimeWorld world;
    RegenResourceRegistry::GetOrCreate({"chest", 3, 100}).Drain();
    world.answer = [](const std::string&) { return ""; };
    world.deviceError = 1000;
    world.LeaveAlone(0);
    // The wrong date filled the chest, and all 3 are spent before the truth is known.
    EXPECT_TRUE(RegenResourceRegistry::Get("chest")->TrySpend(3));
    world.answer = nullptr;
    for (int frame = 0; frame < 20; ++frame) world.Run(0.2);
    EXPECT_EQ(RegenResourceRegistry::Get("chest")->get_Value(), 0);
    // The three units owed take 300 s and the next one 100, less the 4 s that have passed. After
    // 390 s more 6 are missing, and the last 10 bring the first unit.
    EXPECT_EQ(RegenResourceRegistry::Get("chest")->RemainingSeconds(), 396);
    world.LeaveAlone(390);
    EXPECT_EQ(RegenResourceRegistry::Get("chest")->get_Value(), 0);
    world.LeaveAlone(10);
    EXPECT_EQ(RegenResourceRegistry::Get("chest")->get_Value(), 1);
}

TEST(RegenResource, IsReadyOnceInEachIntervalWhenTheServiceAlwaysAnswersLate) {
    TimeWorld world;
    int spent = 0;
    for (int hour = 0; hour < 100; ++hour) {
        world.answer = [](const std::string&) { return ""; };
        world.LeaveAlone(3600);
        // The first visit finds the chest full and then every tenth hour finds it ready, which
        // makes 10 in 100 hours. A late answer that restarted the interval would give fewer. The
        // interval is a minute short of ten hours, so the tenth visit isn't too early.
        spent += RegenResourceRegistry::GetOrCreate({"chest", 1, 10 * 3600 - 60}).TrySpend(1);
        world.answer = nullptr;
        for (int frame = 0; frame < 20; ++frame) world.Run(0.2);
    }
    EXPECT_EQ(spent, 10);
}

TEST(RegenResource, BeginsWhenTheTimeIsKnown) {
    TimeWorld world;
    // The lambda returns by value, so this is a copy, good for reading. Draining has to go through
    // Get, or the registered resource would stay full.
    const auto hero = [] { return RegenResourceRegistry::GetOrCreate({"hero", 1, 8 * 3600, true}); };
    hero();
    world.answer = [](const std::string&) { return ""; };
    world.LeaveAlone(86400);
    // Drained while the time is unknown, it shows the whole interval, and the countdown starts
    // when the service answers. The tolerance of 4 s covers the frames run until then.
    RegenResourceRegistry::Get("hero")->Drain();
    EXPECT_EQ(hero().RemainingSeconds(), 8 * 3600);
    world.answer = nullptr;
    for (int frame = 0; frame < 20; ++frame) world.Run(0.2);
    EXPECT_NEAR(hero().RemainingSeconds(), 8 * 3600, 4);
    world.LeaveAlone(3600);
    EXPECT_NEAR(hero().RemainingSeconds(), 7 * 3600, 4);
}

TEST(RegenResource, GrowsAgainAfterAWrongDate) {
    TimeWorld world;
    world.services = {""};  // so the machine's date counts
    world.deviceError = 1e6;
    world.LeaveAlone(0);
    EXPECT_TRUE(Energy().TrySpend(20));
    // The stored moment now lies far in the future. Of the three starts one is lost in getting
    // back to the right date, and the other two bring one unit each.
    world.deviceError = 0;
    for (int start = 0; start < 3; ++start) world.LeaveAlone(720);
    EXPECT_EQ(Energy().get_Value(), 2);
}

TEST(RegenResource, KeepsTheTimeThatHasPassed) {
    TimeWorld world;
    RegenResource& slot = RegenResourceRegistry::GetOrCreate({"slot", 2, 60});
    // The slot is full, and without the second argument nothing may go beyond its limit.
    EXPECT_FALSE(slot.Add(1, false));
    slot.Drain();
    world.Run(30);
    // With false the known resource keeps its old interval. Without it the new one applies and the
    // progress is kept: 30 of 60 s becomes 60 of 120, and the second unit adds 120 to make 180.
    RegenResourceRegistry::GetOrCreate({"slot", 2, 120}, false);
    EXPECT_EQ(slot.RemainingSeconds(), 30);
    RegenResourceRegistry::GetOrCreate({"slot", 2, 120});
    EXPECT_EQ(slot.RemainingSeconds(), 60);
    EXPECT_EQ(slot.TotalRemainingSeconds(), 180);
    EXPECT_EQ(slot.Progress(), 0.5f);
    slot.SkipTime(60);
    // An empty step lets the skipped time take effect.
    world.Run(0);
    EXPECT_EQ(slot.get_Value(), 1);
    // With true the limit of 2 is ignored, so 1 + 5 = 6, and above the limit nothing is left to
    // wait for.
    EXPECT_TRUE(slot.Add(5, true));
    EXPECT_EQ(slot.get_Value(), 6);
    EXPECT_EQ(slot.RemainingMs(), 0);
}
