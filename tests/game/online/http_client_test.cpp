#include "game/online/http_client.h"
#include "engine/system/application.h"
#include "tests/test_world.h"

TEST(HttpClient, FormsWholeRequests) {
    TestWorld world;
    Service<Application>().online = true;
    std::string sent;
    Service<WebRequests>().standIn = [&](const WebRequest& request) {
        sent = fmt::format("{} {} [{}] {}", request.method, request.url, request.body, request.headers.size());
        return WebAnswer{.status = request.url.ends_with("lost") ? 404 : 200, .body = "hello"};
    };
    std::string heard;
    const auto hear = [&](const WebRequestHandle& answer) { heard = answer.body + answer.ErrorText(); };
    HttpClient client("https://h/");

    client.Get({}, "p", {{"a", "1"}, {"b", "x & y"}}, hear);
    EXPECT_EQ(sent, "GET https://h/p?a=1&b=x%20%26%20y [] 0");
    EXPECT_EQ(heard, "");
    world.Run(0.02s);
    EXPECT_EQ(heard, "hello");
    client.Send({}, "form", {{"name", "Tom"}}, hear);
    EXPECT_EQ(sent, "POST https://h/form [name=Tom] 1");
    client.PostQuery({}, "q", "sign=1", hear);
    EXPECT_EQ(sent, "POST https://h/q?sign=1 [] 0");
    client.Get({}, "lost", {}, hear);
    world.Run(0.02s);
    EXPECT_EQ(heard, "hellothe server answered 404");

    Service<Application>().online = false;
    client.Get({}, "p", {}, hear);
    EXPECT_EQ(heard, "network: there is no network");
}
