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
