#include "engine/system/files.h"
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

TEST(LocalServer, KnowsItsPlayersAgainAndSaysWhichFileIsWrong) {
    OnlineWorld world;
    LocalServer& server = world.server;
    WriteFile(server.folder + "/switches.json", "{ \"live\": ");
    EXPECT_NE(server.Answer({.path = "/settings/switches"}).body.find("switches.json: "), std::string::npos);
    server.publisher.users["tom"]["id"] = "user-1";
    server.Answer({.path = "/api/User/Heartbeat"});
    EXPECT_EQ(LocalServer(server.folder).publisher.users, server.publisher.users);
}
