#include "game/online/reports/net_check.h"
#include "tests/game/online/online_world.h"

TEST(NetCheck, TellsHowFarAheadTheClockIs) {
    const struct {
        std::string answer;
        const char* told;
        double afterPuttingBack;  // what the time is then, against the machine's
        const char* log = "";
    } cases[] = {
        {"-10.5", "normal", 120}, {"-300", "normal", 0},    {"-400.0", "over_300", 0},
        {"-700", "over_600", 0},  {"+1000", "normal", 120}, {"soon", "", 120, "time server: this is no time: soon\n"},
    };
    for (const auto& each : cases) {
        OnlineWorld world;
        world.Connect(&AppSettingsRow::timeUrl, "/time");
        Clock& clock = Service<Clock>();
        int calls = 0;
        Service<WebRequests>().standIn = [&](const WebRequest&) {
            if (++calls == 1) return WebAnswer{.status = 500};  // it is asked again
            const bool isTime = each.answer != "soon";
            return WebAnswer{.status = 200,
                             .body = isTime ? fmt::format("{:.1f}", clock.date + std::stod(each.answer)) : each.answer};
        };
        std::string told;
        Service<NetCheck>().onDrift.Add({}, [&](const std::string& drift) { told += drift; });
        world.Run(75s);
        EXPECT_EQ(calls, 2) << each.answer;
        EXPECT_EQ(told, each.told) << each.answer;
        EXPECT_EQ(world.Log(), each.log);
        EXPECT_EQ(NetCheck::Now(), NetCheck::UnixNow());
        clock.date -= 30;
        EXPECT_EQ(NetCheck::Now(), NetCheck::UnixNow());
        clock.date -= 90;
        EXPECT_NEAR(NetCheck::Now() - NetCheck::UnixNow(), each.afterPuttingBack, 1) << each.answer;
    }
}
