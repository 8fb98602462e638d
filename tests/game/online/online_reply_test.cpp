#include "game/online/online_reply.h"

#include <gtest/gtest.h>

TEST(OnlineReply, TellsSuccessFromAllThatCanGoWrong) {
    const struct {
        WebAnswer answer;
        int successCode, code;
        bool isError;
    } cases[] = {
        {{.status = 200, .body = R"({"code": 0, "data": {"x": 1}})"}, 0, 0, false},
        {{.status = 200, .body = R"({"code": 0})"}, 1, 0, true},
        {{.status = 200, .body = R"({"code": "1"})"}, 1, 1, false},
        {{.status = 200, .body = R"({"data": {}})"}, 0, OnlineReply::NoCode, true},
        {{.status = 200, .body = "<html>"}, 0, OnlineReply::NoJson, true},
        {{.status = 200, .body = R"({"code": 0})" + std::string(2 << 20, ' ')}, 0, OnlineReply::NoJson, true},
        {{.status = 503, .body = R"({"code": 0})"}, 0, 503, true},
        {{.error = "there is no network"}, 0, OnlineReply::NoAnswer, true},
    };
    for (const auto& each : cases) {
        const OnlineReply reply = OnlineReply::Parse({each.answer}, each.successCode);
        EXPECT_EQ(reply.code, each.code) << each.answer.body.substr(0, 20);
        EXPECT_EQ(reply.IsError(), each.isError) << each.answer.body.substr(0, 20);
    }
}
