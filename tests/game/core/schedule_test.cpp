/*
 * Lets two timers write letters into a string, so that one comparison shows both what ran and in
 * which order. FixedStepScheduler counts milliseconds in steps of 20 as the world runs, while
 * TimedValueList moves when its Advance is called.
 */
#include "game/core/fixed_step_scheduler.h"
#include "game/core/timed_value_list.h"
#include "tests/test_world.h"

TEST(FixedStepScheduler, RunsWhatIsDueInTheOrderOfTime) {
    TestWorld world;
    FixedStepScheduler& scheduler = world.Add<FixedStepScheduler>();
    std::string told;
    const auto say = [&](const char* word) { return [&told, word] { told += word; }; };
    scheduler.Schedule(60, say("c"));
    scheduler.Schedule(30, say("b"));  // between two steps: with the second
    scheduler.Schedule(20, say("a"));
    scheduler.Schedule(60, say("d"));
    scheduler.Schedule(-1, say("never"));
    scheduler.Schedule(0, say("now "));
    EXPECT_EQ(told, "now ");
    scheduler.onStep.Add(say("."));
    // The first step stands for time 0, so the call for 20 comes in the second, that for 30 in the
    // third at 40, and those for 60 in the fourth, in the order they were added. The listeners of
    // onStep go before the calls that are due.
    const char* steps[] = {"now .", "now ..a", "now ..a.b", "now ..a.b.cd"};
    for (const char* each : steps) {
        world.Run(0.02s);
        EXPECT_EQ(told, each);
    }
    // Reset drops the waiting calls and the listeners too, or more dots would follow.
    scheduler.Schedule(20, say("never"));
    scheduler.Reset();
    world.Run(1s);
    EXPECT_EQ(told, steps[3]);

    told.clear();
    scheduler.Reset();
    scheduler.Repeat(20, 40, say("r"));
    scheduler.onStep.Add(say("."));
    scheduler.onStep.Add(say(","));
    // Six steps, at 0 to 100: the repeated call runs at 20, 60 and 100.
    world.Run(0.12s);
    EXPECT_EQ(told, ".,.,r.,.,r.,.,r");
}

TEST(TimedValueList, RunsCallsOnItsOwnClock) {
    TestWorld world;
    TimedValueList list;
    std::string told;
    // The call adds another one while the list is being advanced, and that one still runs in the
    // same Advance.
    list.Add([&] { told += 'b', list.Add([&] { told += 'c'; }, 0); }, 1);
    list.Add([&] { told += 'd'; }, 2);
    // An exception is logged and must not keep the later calls from running.
    list.Add([&] { told += 'a', throw std::runtime_error("oh"); }, 0.5f);
    list.Advance(1, nullptr);
    EXPECT_EQ(told, "bac");
    EXPECT_EQ(world.Log(), "timed call: oh\n");
    EXPECT_TRUE(list.RemoveByTime(2));
    EXPECT_FALSE(list.RemoveByTime(2));
    list.Add([&] { told += 'e'; }, 2);
    list.Clear();
    list.Advance(5, nullptr);
    EXPECT_EQ(told, "bac");

    // It puts itself back without delay, so an Advance that ran until nothing was due would loop
    // forever.
    const std::function<void()> again = [&] { list.Add(again, 0); };
    again();
    list.Advance(1, nullptr);  // comes to an end
}
