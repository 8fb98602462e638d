#include "game/online/http_client.h"
#include "tests/game/online/online_world.h"

TEST(LocalServer, StandsInForTheNetwork) {
    OnlineWorld world;
    std::string answer;
    const auto ask = [&](const std::string& path) {
        HttpClient(OnlineWorld::address).PostBytes({}, path, "{}", {}, [&](const WebRequestHandle& handle) {
            answer = handle.HasError() ? "error" : handle.body;
        });
        world.Run(0.1s);
        return answer;
    };
    EXPECT_EQ(ask("/api/CheckParameter"), R"({"code":200,"data":"ok"})");
    EXPECT_EQ(ask("/api/User/Heartbeat"), R"({"code":4004,"data":""})");  // that isn't signed
    EXPECT_EQ(ask("/nothing"), "error");
    world.isOnline = false;
    EXPECT_EQ(ask("/api/CheckParameter"), "error");
}

TEST(Online, BeginsAsSoonAsThePlayerAgrees) {
    OnlineWorld world;
    SaveStore::Delete("agreed");
    world.Restart();
    world.Connect(&AppSettingsRow::timeUrl, "/time");
    world.Connect(&AppSettingsRow::serverUrl, "/settings/");
    world.Connect(&AppSettingsRow::gameServerUrl, "");
    world.Connect(&AppSettingsRow::reportUrl, "/reports/");
    world.Run(1s);
    EXPECT_TRUE(world.server.heard.empty());
    world.Plug();
    world.Run(1s);
    std::set<std::string> heard;
    for (const auto& each : world.server.heard) heard.insert(each.path);
    for (const char* each : {"/time", "/settings/switches", "/settings/ads", "/api/Activity/GetActivitiesWithChannel"})
        EXPECT_TRUE(heard.contains(each)) << each;
}
