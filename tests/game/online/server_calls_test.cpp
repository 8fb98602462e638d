#include "game/data/program/app_config.h"
#include "game/online/server/game_server_client.h"
#include "game/online/server/request_manager.h"
#include "game/online/server/server_call.h"
#include "tests/game/online/online_world.h"

using ServerJson = PublisherServer::Json;

// The expected values come from other tools, so that client and server can't be wrong together:
//     printf '1700000000&42&game&secret-of-8&😀&！' | md5sum
//     printf '{"a":"é"}' | openssl enc -des-ede3-cbc -K KEYKEYKEY -iv 0102030405060708 -base64
TEST(ServerCall, SignsAndOpensAsTheServerDoes) {
    const ServerCaller caller{.keys = {"game", "secret-of-8", "0102030405060708"},
                              .user = {.id = "tom", .name = "", .token = "0-a1-b2"},
                              .seconds = 1700000000};
    EXPECT_EQ(caller.Sign(ServerCalls::activities, {"！", "😀"}, "42").dump(),
              R"({"channel":"！","language":"😀","nonce":"42","timestamp":1700000000,"gameid":"game",)"
              R"("sign":"B82C450C808E439193B524A13ECB69F4"})");
    EXPECT_EQ(caller.Open("PGs41VeL2FD4UTNb0+6jGA==", ServerCall::Key::Secret), R"({"a":"é"})");
    EXPECT_EQ(caller.Open("Y/bxo6UH45ceGeZIh4q17w==", ServerCall::Key::Session), R"({"a":"é"})");
    EXPECT_EQ(caller.Open("PGs41VeL2FD4UTNb0+6jGA==", ServerCall::Key::Session), std::nullopt);
    EXPECT_EQ(caller.Open("no Base64", ServerCall::Key::Secret), std::nullopt);
}

namespace {
// With the publisher's server behind it, until a test answers in its place.
class ServerCallsTest : public testing::Test {
protected:
    ServerCallsTest() {
        world.Run(0.02s);  // after its first frame the game asks for no notices
        world.Connect(&AppSettingsRow::gameServerUrl, "");
        world.server.publisher.content = {{"config", {{"version", 3}}},
                                          {"goods", {{{"id", "gems"}, {"price", 5}, {"name", "Gems"}, {"info", "80"}}}},
                                          {"activities", {{"1", {{"id", "welcome"}}}}},
                                          {"announcements", {"Hello"}}};
    }
    void Answer(const WebAnswer& answer) {
        Service<WebRequests>().standIn = [answer](const WebRequest&) { return answer; };
    }

    OnlineWorld world;
    std::string heard;
    RequestManager::Done hear = [this](int code, const std::string& text) { heard = fmt::format("{} {}", code, text); };
    std::function<void(const std::string&)> success = [this](const std::string& text) { heard = "yes " + text; };
    std::function<void(ReplyKind)> failure = [this](ReplyKind kind) { heard = fmt::format("no {}", int(kind)); };

    std::string Heard() {
        world.Run(0.1s);
        return std::exchange(heard, "nothing");
    }
};
}

TEST_F(ServerCallsTest, BringWhatTheServerKnows) {
    RequestManager::Heartbeat(hear);
    EXPECT_EQ(Heard(), "2 This isn't allowed.");  // nobody has logged in
    RequestManager::Login("tom", 2, "Tom", "", hear);
    EXPECT_EQ(Heard(), "1 user-1");
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { RequestManager::ConfigSync(hear); }, R"(1 {"version":3})"},
        {[&] { RequestManager::GetGoodsList(1, hear); }, R"(1 [{"id":"gems","price":5,"name":"Gems","info":"80"}])"},
        {[&] { RequestManager::GetActivities("1", "English", hear); }, R"(1 {"1":{"id":"welcome"}})"},
        {[&] { RequestManager::GetAnnouncements("1", "1.0", "English", hear); }, R"(1 ["Hello"])"},
        {[&] { RequestManager::Heartbeat(hear); }, R"(1 {"code":200,"data":"ok"})"},
        {[&] { RequestManager::SyncArchive("save", 4, hear); }, "1 save"},
        {[&] { RequestManager::SyncArchive("older", 3, hear); }, "1 save"},
        {[&] {
             RequestManager::SubmitFeedback("No UTF-8: \xff\xe4", "tom@lumbrook", "", "1.0", "desktop", "DE", hear);
         },
         R"(1 {"code":200,"data":"ok"})"},
        {[&] { RequestManager::UploadScore("dash", 70, "", [&](bool done) { hear(done, ""); }); }, "1 "},
        {[&] { RequestManager::GetUserRank("dash", hear); }, R"(1 {"code":200,"data":{"score":70,"rank":1}})"},
    };
    for (const auto& [call, answer] : cases) {
        call();
        EXPECT_EQ(Heard(), answer);
    }
    EXPECT_EQ(RequestManager::GetArchiveVersion(), 4);
    EXPECT_EQ(RequestManager::BuildWebPageUrl("shop & more"),
              "https://server.test/page?gameid=test-game&userid=user-1&page=shop%20%26%20more");
}

TEST_F(ServerCallsTest, SpeakForThePlayer) {
    GameServerClient::Heartbeat(success, failure);
    EXPECT_EQ(heard, "no 3");  // nobody is signed in
    EXPECT_EQ(GameServerClient::BuildWebPageUrl("shop", true), std::nullopt);
    GameServerClient::Login({.markId = "tom", .loginType = 2, .displayName = "Tom", .iconAddress = ""}, success,
                            success);
    EXPECT_EQ(Heard(), "yes user-1");
    EXPECT_EQ(world.server.publisher.heard.size(), 1);

    const std::string token = world.server.publisher.users["tom"]["token"], save(200'000, 's');
    Service<HandedDown>().user = [=] { return HandedDown::User{"user-1", "Tom", token}; };
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { GameServerClient::Heartbeat(success, failure); }, "yes done"},
        {[&] { GameServerClient::UploadArchiveStream(save + "\r\nend", 4, success, failure); }, "yes done"},
        {[&] {
             GameServerClient::SyncArchive(
                 "old", 3,
                 [&](const std::string& theirs) { success(theirs == save + "\r\nend" ? "all of it" : theirs); },
                 failure);
         },
         "yes all of it"},
        {[&] {
             GameServerClient::GetGoodsList([&](const auto& all) { success(all.at(0).name); },
                                            [&](ReplyKind kind, const std::string&) { failure(kind); });
         },
         "yes Gems"},
        {[&] { GameServerClient::UploadScore("dash", 70, "", [&](bool done) { success(done ? "it counts" : ""); }); },
         "yes it counts"},
        {[&] {
             GameServerClient::GetUserRank("dash", [&](const std::optional<RankRecord>& record) {
                 success(fmt::format("{} {} {}", record->userId, record->score, record->rank));
             });
         },
         "yes user-1 70 1"},
        {[&] {
             GameServerClient::RequestActivities(
                 [&](const JsonField& all) { success(all.Get("1").Get("id").ToStringValue()); });
         },
         "yes welcome"},
    };
    for (const auto& [call, answer] : cases) {
        call();
        EXPECT_EQ(Heard(), answer);
    }
    EXPECT_EQ(GameServerClient::BuildWebPageUrl("shop", true),
              "https://server.test/page?gameid=test-game&userid=user-1&page=shop&game=1");
}

TEST_F(ServerCallsTest, SayWhichArchiveCounts) {
    Service<HandedDown>().user = [] { return HandedDown::User{"user-1", "Tom", "token"}; };
    const struct {
        int local, server;
        const char* answer;
    } cases[] = {{0, 0, "yes 0"}, {1, 1, "yes theirs"}, {2, 1, "yes "}, {1, 2, "yes theirs"}, {2, 2, "yes "}};
    for (const auto& each : cases) {
        const std::string data = ServerJson{{"archive", "theirs"}, {"archiveVersion", each.server}}.dump();
        const Brindlekit::Text secret = Brindlekit::jm_encryptUseDESByKey(data, "toketest", {1, 2, 3, 4, 5, 6, 7, 8});
        Answer({.status = 200, .body = ServerJson{{"code", 200}, {"data", *secret}}.dump()});
        GameServerClient::SyncArchive("ours", each.local, success, failure);
        EXPECT_EQ(Heard(), each.answer);
    }
}

TEST_F(ServerCallsTest, FailWhereTheAnswerIsOfNoUse) {
    int sessionsLost = 0;
    Service<HandedDown>().user = [] { return HandedDown::User{"user-1", "Tom", "token"}; };
    Service<HandedDown>().onSessionLost = [&] { ++sessionsLost; };
    const struct {
        WebAnswer answer;
        const char *ofManager, *ofClient;
        int sessionsLost = 0;
    } cases[] = {
        {{.status = 200, .body = R"({"code":200})"}, "1 ", "yes 0"},  // it brings nothing, but that is all right
        {{.status = 200, .body = R"({"code":2100})"}, "1 ", "no 0"},
        {{.status = 200, .body = R"({"code":200,"data":"plain"})"}, "2 The request failed.", "no 2"},
        {{.status = 200, .body = R"({"code":-1})"}, "2 The request failed.", "no 2"},
        {{.status = 200, .body = R"({"code":4002})"}, "2 The clock of this computer is wrong.", "no 4"},
        {{.status = 200, .body = R"({"code":4005})"}, "2 This isn't allowed.", "no 3", 1},
        {{.status = 200, .body = R"({"code":4010})"}, "2 The request failed.", "no 0"},
        {{.status = 200, .body = "no JSON"}, "2 The request failed.", "no 0"},
        {{.status = 500}, "2 the server answered 500", "no 2"},
        {{.error = "no route"}, "2 network: no route", "no 2"},
    };
    for (const auto& each : cases) {
        Answer(each.answer);
        sessionsLost = 0;
        RequestManager::SyncArchive("save", 1, hear);
        EXPECT_EQ(Heard(), each.ofManager) << each.answer.body;
        GameServerClient::SyncArchive("save", 0, success, failure);
        EXPECT_EQ(Heard(), each.ofClient) << each.answer.body;
        EXPECT_EQ(sessionsLost, each.sessionsLost) << each.answer.body;
    }
    Answer({.status = 200, .body = R"({"code":200,"data":{"userid":"user-1"}})"});  // without a token
    RequestManager::Login("tom", 1, "Tom", "", hear);
    EXPECT_EQ(Heard(), "2 The request failed.");
    GameServerClient::Login(LoginRequest(), success, [this](const std::string&) { heard = "no"; });
    EXPECT_EQ(Heard(), "no");
}

TEST_F(ServerCallsTest, MayGoToAServerOfTheirOwn) {
    Service<AppConfigJson>().root = JsonUtil::Parse(
        R"({"gameServer": {"address": "https://own.test", "gameId": "own", "gameSecret": "own-secret"}})");
    std::string sent;
    Service<WebRequests>().standIn = [&](const WebRequest& request) {
        sent = request.url + " " + JsonUtil::Parse(request.body).Get("gameid").ToStringValue();
        return WebAnswer();
    };
    GameServerClient::RequestActivities({});
    EXPECT_EQ(sent, "https://own.test/api/Activity/GetActivitiesWithChannel own");
    RequestManager::ConfigSync({});
    EXPECT_EQ(sent, "https://server.test/api/Config/Sync test-game");
    world.Run(0.1s);
}

TEST(ServerCalls, AreNotSentWithoutAnAddressOrKeys) {
    TestWorld world;
    Service<Application>().online = true;
    int sent = 0;
    Service<WebRequests>().standIn = [&](const WebRequest&) { return ++sent, WebAnswer(); };
    const auto call = [] {
        std::string heard;
        RequestManager::ConfigSync([&](int code, const std::string& text) { heard = std::to_string(code) + text; });
        GameServerClient::RequestActivities(
            [&](const JsonField& all) { heard += all.get_IsNull() ? " none" : " some"; });
        return heard;
    };
    Consent::Give();
    EXPECT_EQ(call(), "2The request failed. none");

    world.Restart();
    const_cast<AppSettingsRow&>(App::GetSdkSettings()).gameServerUrl = "https://server.test";
    Service<HandedDown>().gameKeys = [] { return HandedDown::GameKeys{"game", "short", ""}; };
    Service<RequestManager>().SetUp();
    EXPECT_EQ(world.Log(),
              "the game server has an address, but the game no id there, or a secret under eight characters\n");
    EXPECT_EQ(call(), "2The request failed. none");
    world.Run(0.1s);
    EXPECT_EQ(sent, 0);
}

TEST(ChannelCodes, AreThoseOfTheSignInOrOfTheShop) {
    TestWorld world;
    std::string& shop = const_cast<AppSettingsRow&>(App::GetSdkSettings()).service;
    EXPECT_EQ(ChannelCodes::GetCode(0), 0);
    shop = "website";
    EXPECT_EQ(ChannelCodes::GetCode(1), 1);
    EXPECT_EQ(ChannelCodes::GetCode(2), 2);
    EXPECT_EQ(ChannelCodes::GetCode(7), 100);
}
