#include "game/data/program/resource_version.h"
#include "game/framework/app_bootstrap.h"
#include "tests/game/online/online_world.h"

// The server is asked until it has accepted these data once.
TEST(ResourceCheck, AsksWhetherTheDataMayCount) {
    OnlineWorld world;
    world.Connect(&AppSettingsRow::reportUrl, "/reports/");
    const_cast<AppSettingsRow&>(App::GetSdkSettings()).applicationKey = "test";
    const auto ask = [&] {
        std::string heard;
        AppBootstrap::CheckResourceVersion([&](int result, const ResponseInfo* newer) {
            heard = fmt::format("{} {}", result, newer ? newer->text1 + newer->text2 + newer->text3 : "-");
        });
        world.Run(0.1s);
        return heard;
    };
    const auto refuse = [&](const std::string& text) {
        Service<WebRequests>().standIn = [=](const WebRequest&) {
            return WebAnswer{.status = 200, .body = R"({"code": 10131, "data": {"text": ")" + text + "\"}}"};
        };
        return ask();
    };
    EXPECT_EQ(refuse(R"({\"version\": \"2 \", \"address\": \"there \", \"text\": \"New.\"})"), "2 2 there New.");
    EXPECT_EQ(refuse(R"({\"version\": \"2 \"})"), "2 -");
    world.Plug();
    world.isOnline = false;
    EXPECT_EQ(ask(), "0 -");
    world.isOnline = true;
    EXPECT_EQ(ask(), "1 -");
    world.isOnline = false;
    EXPECT_EQ(ask(), "1 -");
}
