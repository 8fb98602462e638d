#include "game/framework/per_frame_callbacker.h"
#include "engine/base/clock.h"
#include "engine/frame.h"
#include "engine/scene/messages.h"
#include "game/framework/event_bus.h"
#include "tests/test_world.h"

#include <thread>

namespace {
// Every tick writes a dot. The first one counts no time.
class RunnerTest : public testing::Test {
protected:
    RunnerTest() {
        PerFrameCallbacker::AddFrameTask("dots", [this] { heard += '.'; });
    }
    std::string Run(int frames) {
        for (; frames > 0; --frames) RunFrame(0.1f);
        return std::exchange(heard, "");
    }
    auto Say(const char* word) {
        return [this, word] { heard += word; };
    }

    TestWorld world;
    std::string heard;
};
}

TEST_F(RunnerTest, CallsTimersWhenDue) {
    const auto add = [this](const char* word, float seconds, bool scaled = false, Ref<Object> owner = {}) {
        PerFrameCallbacker::AddTimer(owner, Say(word), scaled, seconds);
    };
    Run(1);
    add("a", 0), add("b", 0);
    EXPECT_EQ(Run(3), "..ba.");  // not in the tick that sees them first; the latest first

    add("c", 0.25f), add("d", 0.25f, true);
    Service<Clock>().slowMotion = 0.5f;
    EXPECT_EQ(Run(6), "...c...d");

    Service<Clock>().isPaused = true;
    add("never", 0.01f, true), add("e", 0, true);
    EXPECT_EQ(Run(3), "..e.");

    auto owner = std::make_unique<Object>();
    add("orphan", 0, false, owner.get());
    owner.reset();
    EXPECT_EQ(Run(3), "...");
}

TEST_F(RunnerTest, GoesOnAfterMistakes) {
    const auto mistake = [] { throw std::runtime_error("oops"); };
    Run(2);
    Service<PerFrameCallbacker>().onFrame.Add({}, mistake);
    PerFrameCallbacker::AddFrameTask("task", mistake);
    PerFrameCallbacker::AddFrameTask("next", Say("next "));
    PerFrameCallbacker::Post(mistake);
    PerFrameCallbacker::Post(Say("posted "));
    PerFrameCallbacker::AddTimer({}, Say("timer "), false, 0);
    PerFrameCallbacker::AddTimer({}, mistake, false, 0);
    EXPECT_EQ(Run(2), ".next posted .next timer ");
    EXPECT_EQ(world.Log(), "signal: oops\ntask: oops\nposted call: oops\nsignal: oops\ntask: oops\ntimer: oops\n");
}

TEST_F(RunnerTest, EndsFrameTasks) {
    PerFrameCallbacker::AddFrameTask("once", [&] {
        heard += "once ";
        PerFrameCallbacker::RemoveFrameTask("once", false);
        EXPECT_THROW(PerFrameCallbacker::AddFrameTask("once", Say("twice")), std::logic_error);
    });
    PerFrameCallbacker::AddFrameTask("renewed", [&] {
        heard += "old ";
        PerFrameCallbacker::RemoveFrameTask("renewed", true);
        PerFrameCallbacker::AddFrameTask("renewed", Say("new "));
    });
    auto owner = std::make_unique<Object>();
    PerFrameCallbacker::AddFrameTask("owned", Say("owned "), owner.get());
    EXPECT_EQ(Run(1), ".once old owned ");
    owner.reset();
    EXPECT_EQ(Run(2), ".new .new ");
}

TEST_F(RunnerTest, TakesCallsFromOtherThreads) {
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([this] {
            for (int call = 0; call < 100; ++call) PerFrameCallbacker::Post(Say("x"));
        });
    std::string all = Run(5);
    for (std::thread& each : threads) each.join();
    all += Run(1);
    EXPECT_EQ(std::count(all.begin(), all.end(), 'x'), 400);

    PerFrameCallbacker::Post([this] { PerFrameCallbacker::Post(Say("later ")); });
    EXPECT_EQ(Run(2), "..later ");
}

TEST_F(RunnerTest, RunsTasksOfAnOwner) {
    const auto countTo = [this](int last, const char* word) {
        return [=, this, count = 0]() mutable {
            heard += word;
            return ++count < last;
        };
    };
    Button &a = world.Add<Button>(), &b = world.Add<Button>();
    Run(1);
    PerFrameCallbacker::StartTask(a, "walk", countTo(3, "a"));
    PerFrameCallbacker::StartTask(b, "walk", countTo(9, "b"));
    EXPECT_EQ(Run(1), "abab.");  // the first step runs at once
    PerFrameCallbacker::StartTask(b, "walk", countTo(9, "c"));
    PerFrameCallbacker::StartTask(b, "talk", countTo(9, "t"));
    EXPECT_EQ(Run(2), "ctact.ct.");
    EXPECT_FALSE(PerFrameCallbacker::IsTaskRunning(a, "walk"));
    EXPECT_TRUE(PerFrameCallbacker::IsTaskRunning(b, "walk"));
    PerFrameCallbacker::StopTask(b, "talk");
    EXPECT_EQ(Run(1), "c.");
    PerFrameCallbacker::StopAllTasks(b);
    EXPECT_EQ(Run(1), ".");
    PerFrameCallbacker::StartTask(b, "walk", countTo(9, "b"));
    b.SetEnabled(false);
    EXPECT_EQ(Run(1), "b.");

    PerFrameCallbacker::StartTask(a, "trip", [this, step = 0]() mutable {
        heard += 't';
        if (++step == 2) throw std::runtime_error("oops");
        return true;
    });
    EXPECT_EQ(Run(3), "tt...");
    EXPECT_EQ(world.Log(), "object (Button): trip: oops\n");
}

TEST_F(RunnerTest, CountsPlayTimeWithoutPauses) {
    const auto played = [] { return std::lround(PerFrameCallbacker::get_PlayTimeSeconds() * 10); };
    Run(10);
    const long before = played();
    Service<Application>().onPause.Send(true);
    Run(20);
    EXPECT_EQ(played(), before);
    Service<Application>().onPause.Send(false);
    PerFrameCallbacker::SetHold(true);
    Run(20);
    EXPECT_EQ(played(), before);
    EXPECT_FLOAT_EQ(PerFrameCallbacker::GetDeltaTime(), 0.1f);  // timers go on
    PerFrameCallbacker::SetHold(false);
    Run(160);
    EXPECT_EQ(played(), before + 160);

    world.Restart();
    EXPECT_NEAR(played(), before + 150, 2);  // it is saved every 15 s
}

TEST_F(RunnerTest, DoesNotCountTheNightOfAMachineThatSleeps) {
    PerFrameCallbacker::AddTimer({}, Say("early"), false, 60);
    Run(2);
    const double before = PerFrameCallbacker::get_PlayTimeSeconds();
    RunFrame(8 * 3600);
    EXPECT_EQ(Run(2), "...");
    EXPECT_NEAR(PerFrameCallbacker::get_PlayTimeSeconds(), before, 1);
}

TEST_F(RunnerTest, PassesPlatformMessagesToTheBus) {
    const std::pair<std::string, const char*> cases[] = {
        {"ready", "ready()"},
        {"ready|3h!c/f2", "ready([])"},
        {"ready|3h!c/f2a|3h!c/f2|3h!c/f2b", "ready([a][][b])"},
        {"|3h!c/f2a", "([a])"},
    };
    for (const char* key : {"ready", ""})
        EventBus::Listen({}, key, [this, key](BusEvent& event) {
            heard += std::string(key) + '(';
            for (const Value& each : event.data) heard += '[' + each.As<std::string>() + ']';
            heard += ')';
        });
    for (const auto& [message, expected] : cases) {
        Messages::Post(RunnerObject::name, "OnPlatformMessage", message);
        EXPECT_EQ(Run(1), std::string(expected) + '.');
    }
}
