#include "game/framework/trusted_clock.h"
#include "engine/base/log.h"
#include "tests/game/time_world.h"

#include <httplib.h>

#include <thread>

using namespace std::chrono_literals;

static constexpr std::int64_t noon = TimeWorld::noon;

TEST(TrustedClock, TakesTheTimeOfTheService) {
    const struct {
        const char* rule;
        std::string answers[2];  // of both services; an empty one is none
        double deviceError;
        double time;  // after noon; below 0 when it is not synced
    } cases[] = {
        {"the machine is wrong", {"1800014400.25", ""}, 5000, 0.25},
        {"the machine is nearly right", {"1800014400.", "1800014499."}, 9, 9},
        {"a blank stands for the point", {"1800014400 0500", ""}, 5000, 0.05},
        {"the second one answers", {"", "1800014400."}, 5000, 0},
        {"a year wrong, but as expected", {"1800014400.", ""}, 365 * 86400, 0},
        {"a service lies", {"1831550400.", "1800014400."}, 20, 0},
        {"nobody confirms it", {"1831550400.", ""}, 0, -1},
        {"a year has passed at a wrong machine", {"1831550400.", "1831550401."}, 0, 31536001},
        {"nobody answers", {"", ""}, 5000, -1},
        {"no time", {"<html>", "1800014400."}, 5000, -1},
        {"no point", {"1800014400", ""}, 5000, -1},
        {"a year far away", {"99999999999999.0", ""}, 5000, -1},
    };
    std::string log;
    logListener = [&](const std::string& line) { log += line + '\n'; };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.rule);
        TimeWorld world;
        world.answer = [&](const std::string& url) { return each.answers[url == "second"]; };
        world.deviceError = each.deviceError;
        world.LeaveAlone(0);
        EXPECT_EQ(TrustedClock::IsSynced(), each.time >= 0);
        const double time = each.time >= 0 ? each.time : each.deviceError;
        EXPECT_EQ(TrustedClock::NowUnixMs(), noon * 1000 + std::llround(time * 1000));
    }
    logListener = nullptr;
    EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 3) << log;
}

TEST(TrustedClock, AsksAgainUntilSomebodyAnswers) {
    TimeWorld world;
    int asked = 0;
    world.answer = [&](const std::string&) { return ++asked, ""; };
    world.deviceError = -5000;
    world.LeaveAlone(0);
    EXPECT_EQ(asked, 2);
    std::string events;
    Service<TrustedClock>().onSynced.Add({}, [&] { events += "synced "; });
    TrustedClock::RunWhenSynced([&] { events += "now "; }, false);
    TrustedClock::RunWhenSynced([&] { events += "a "; }, true);
    TrustedClock::RunWhenSynced([&] { events += "b "; }, false);
    world.Run(1);
    world.Run(0);
    EXPECT_EQ(events, "now a b ");  // answered, though there is no time
    world.answer = nullptr;
    for (int frame = 0; frame < 20; ++frame) world.Run(0.2);
    EXPECT_EQ(events, "now a b synced ");
    EXPECT_NEAR(double(TrustedClock::NowUnixMs()), world.now * 1000, 250);  // it is a frame old
    Service<Application>().onPause.Send(false);                             // back from the task bar
    world.Run(0);
    EXPECT_EQ(events, "now a b synced ");
}

TEST(TrustedClock, ForgetsAnAnswerThatIsOldWhenTheMachineWakes) {
    TimeWorld world;
    Service<Application>().onPause.Send(false);
    world.Run(8 * 3600);
    world.Run(0);
    EXPECT_NEAR(double(TrustedClock::NowUnixMs()), world.now * 1000, 250);
}

TEST(TrustedClock, BeginsDaysAtThePlayersMidnight) {
    TimeWorld world;
    Service<TrustedClock>().localUtcOffsetMs = 8 * 3'600'000;
    EXPECT_EQ(TrustedClock::TodayIndex(), 20833);
    EXPECT_EQ(CounterStore::SecondsUntilNextDay(), 4 * 3600);
    world.Run(4 * 3600);
    EXPECT_EQ(TrustedClock::TodayIndex(), 20834);
    EXPECT_EQ(CounterStore::SecondsUntilNextDay(), 24 * 3600);
}

// Whoever plays all day has a gift on each date that he lives through, wherever he is.
TEST(TrustedClock, TravellersMissNothing) {
    constexpr int hourMs = 3'600'000, japan = 9, california = -8;
    const auto gifts = [](int away) {
        TimeWorld world;
        int count = 0;
        for (int step = 0; step < 80; ++step) {
            Service<TrustedClock>().localUtcOffsetMs = (step >= 24 && step < 48 ? away : japan) * hourMs;
            count += CounterStore::RecordDay("gift");
            world.LeaveAlone(3 * 3600);
        }
        return count;
    };
    EXPECT_EQ(gifts(california), gifts(japan));
    EXPECT_EQ(gifts(japan + 1), gifts(japan));  // summer time
}

TEST(TrustedClock, SummerTimeBeginsWhileTheWindowIsMinimised) {
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    TimeWorld world;
    Service<Application>().SetPaused(true);
    Service<Application>().SetPaused(false);
    world.Run(90 * 86400.0);
    EXPECT_EQ(Service<TrustedClock>().localUtcOffsetMs, 2 * 3'600'000);
    unsetenv("TZ");
    tzset();
}

TEST(TrustedClock, FollowsAMachineThatCorrectsItsDate) {
    TimeWorld world;
    world.services = {""};
    world.LeaveAlone(0);
    RegenResource& energy = RegenResourceRegistry::GetOrCreate({"energy", 20, 720, true});
    energy.TrySpend(20);
    world.deviceError = 365 * 86400;
    world.LeaveAlone(7200);
    EXPECT_TRUE(RegenResourceRegistry::Get("energy")->IsFull());
    EXPECT_TRUE(CounterStore::RecordDay("gift"));

    Service<Clock>().date -= world.deviceError;
    EXPECT_GT(TrustedClock::NowUnixSeconds(), world.now + 1e6);
    world.Run(0);
    EXPECT_EQ(TrustedClock::NowUnixSeconds(), world.now);
    EXPECT_EQ(RegenResourceRegistry::Get("energy")->get_Value(), 10);
    EXPECT_FALSE(CounterStore::RecordDay("gift"));
    world.Run(86400);
    EXPECT_TRUE(CounterStore::RecordDay("gift"));
}

// The whole way, with real sockets.
TEST(TrustedClock, AsksARealServer) {
    httplib::Server server;
    server.set_keep_alive_max_count(1);
    server.Get("/time", [](const httplib::Request&, httplib::Response& answer) {
        answer.set_content(fmt::format("{}.5", noon), "text/plain");
    });
    const int port = server.bind_to_any_port("127.0.0.1");
    std::thread thread([&] { server.listen_after_bind(); });
    TimeWorld world;
    world.services = {fmt::format("http://127.0.0.1:{}/time", port)};
    world.deviceError = 5000;
    world.LeaveAlone(0);
    for (int tries = 0; tries < 500 && !TrustedClock::IsSynced(); ++tries) {
        std::this_thread::sleep_for(10ms);
        world.Run(0);
    }
    EXPECT_EQ(TrustedClock::NowUnixMs(), noon * 1000 + 500);
    server.stop();
    thread.join();
}
