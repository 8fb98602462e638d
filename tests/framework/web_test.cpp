/*
 * Checks the kit's web calls: the publisher's signed and encrypted ones, and the general web
 * client with its limits, repeats and pauses. Three kinds of far end are used. Library::Serve
 * hands calls to the publisher's test server, a lambda in the options gives made-up answers, and
 * with an empty network function the kit opens real connections, which the small Server here
 * accepts. In the first two cases Run is enough to bring the answers; real connections need
 * WaitFor or sleeps, because they take real time.
 */
#include "framework/local_data_m.h"
#include "framework/toolkit.h"
#include "tests/framework/library.h"

#include <httplib.h>

#include <thread>

static constexpr auto secret = "test-secret-of-the-game";

// Can be called again in a test to go on with another secret, which is how the failures below get
// from a wrong one to the right one.
static KRApisManager& Connect(const char* with = secret) {
    AdManager::sharedManager().initServicesGameID("test-game", with, "https://publisher.test");
    return KRApisManager::sharedManager();
}

TEST(PublisherApi, LogsInSyncsAndReports) {
    Library library;
    library.server.content = {{"config", {{"Map", {{"adrevenuekey", "0.5"}}}}}, {"goods", {{"a", 1}}}};
    KRApisManager& api = Connect();
    // Nobody is logged in yet, so this is refused on the spot, before any frame.
    api.userSyncWithArchive("save", 1);
    EXPECT_EQ(library.Heard(), "LoginStatus failed 0\n");
    api.userLoginWithMarkId("anna", 0, "Anna", "");
    library.Run(0.2);
    EXPECT_NE(library.Heard().find(R"(UserLogin {"code":200,"data":{"userid":"user-1")"), std::string::npos);
    EXPECT_EQ(library.server.heard.back().first, "/api/app/DataReport/DataReport");
    const Json report = library.server.heard.back().second;
    EXPECT_EQ(report["events"][0]["event_key"], "loginin");
    EXPECT_EQ(report["context"]["user_id"], "user-1");
    EXPECT_FALSE(report["context"].contains("mediasource"));

    api.userSyncWithArchive("save", 1);
    api.configServerinfo();
    api.getAllGoods();
    api.userUploadScoreWithScore(12, "", "rooms");
    api.userGetUserRankWithRankingId("rooms");
    api.gamekeyinfoUploadWithInfoJson(R"({"a": 1, "b": "x&y"})");
    library.Run(0.2);
    EXPECT_EQ(library.Heard(),
              "UserSync {\"code\":200,\"data\":{\"archive\":\"save\",\"archiveVersion\":1}}\n"
              "Serverinfo {\"code\":200,\"data\":{}}\n"
              "GetGoodsList {\"code\":200,\"data\":{\"a\":1}}\n"
              "UserUploadScore {\"code\":200,\"data\":\"ok\"}\n"
              "UserGetUserRank {\"code\":200,\"data\":{\"score\":12,\"rank\":1}}\n"
              "GamekeyinfoUpload {\"code\":200,\"data\":\"ok\"}\n");
    EXPECT_EQ(library.server.heard.back().second["infodata"], "a=1&b=x%26y");

    AdManager::sharedManager().initAdWithAdUnitsJson("{}", {}, {}, "", "", "");
    library.Run(0.2);
    AdManager::sharedManager().feedbackSubmitWithMsg("hello", "", "");
    library.Run(0.2);
    EXPECT_EQ(LocalDataM::sharedM().totalAdsRevenueOverPoint, 0.5);
    EXPECT_NE(library.Heard().find("feedBackSubmitComplectedWithJsonStr"), std::string::npos);
    library.TakeLog();
}

TEST(PublisherApi, ReadsAnAnswerThatComesAfterANewLogin) {
    Library library;
    KRApisManager& api = Connect();
    api.userLoginWithMarkId("anna", 0, "Anna", "");
    library.Run(0.2);
    library.Heard();
    api.userLoginWithMarkId("bert", 0, "Bert", "");
    // Sent while the second login is still unanswered, so the reply is read after that login has
    // changed the player. It must still be understood.
    api.userSyncWithArchive("save", 1);
    library.Run(0.2);
    EXPECT_NE(library.Heard().find(R"(UserSync {"code":200,"data":{"archive":"save")"), std::string::npos);
    library.TakeLog();
}

TEST(PublisherApi, FailuresAreNoSuccess) {
    Library library;
    KRApisManager& api = Connect("another-secret");
    // The first Run and Heard clear away what earlier steps left, so that the result holds the
    // lines of this one call.
    const auto answer = [&] {
        library.Run(0.2);
        library.Heard();
        api.configSyncWithAppVer("1.0", 0);
        library.Run(0.2);
        return library.Heard();
    };
    EXPECT_EQ(answer(), "ConfigSync failed {\"Code\":4003,\"Data\":\"错误的签名\"}\n");
    Connect();
    // Both status and code claim success, but the data can't be decrypted, and that decides. Empty
    // data, tried next, is a success with an empty object.
    TheKit().options.network = [](const WebCall&) {
        return WebReply{.status = 200, .body = R"({"code": 200, "data": "!!"})"};
    };
    EXPECT_EQ(answer(), "ConfigSync failed {\"Code\":3840,\"Data\":\"the answer cannot be decrypted\"}\n");
    TheKit().options.network = [](const WebCall&) {
        return WebReply{.status = 200, .body = R"({"code": 200, "data": ""})"};
    };
    EXPECT_EQ(answer(), "ConfigSync {\"code\":200,\"data\":{}}\n");
    TheKit().options.network = [](const WebCall&) { return WebReply{.status = 200, .body = "[1]"}; };
    EXPECT_NE(answer().find("3840"), std::string::npos);
    TheKit().options.network = [](const WebCall&) { return WebReply{.status = 500, .body = R"({"code": 200})"}; };
    EXPECT_NE(answer().find("-1011"), std::string::npos);
    LetConnect(false);
    EXPECT_NE(answer().find("-1009"), std::string::npos);
    library.TakeLog();
}

// Worked out with other programs, since a mistake here could be one of the test server, too.
TEST(PublisherApi, SignsAndEncryptsAsTheServersDo) {
    // The values mix numbers, both cases and characters beyond ASCII, so that a different encoding
    // of one of them would show in the signature.
    Json fields = {{"z", "A"}, {"y", 9}, {"x", 10}, {"w", "b"}, {"v", 1800000000}, {"u", "😀"}, {"t", "！"}};
    EXPECT_EQ(NetworkHelper::sortedDictionary(fields, "secret-secret")["sign"], "F64E5F751F1316CCBCC7E83B4BFE9C0B");
    const Vector iv = {1, 2, 3, 4, 5, 6, 7, 8};
    // The text has 14 bytes in UTF-8, which are padded to two DES blocks of 8. These 16 bytes make
    // 24 characters of Base64.
    EXPECT_EQ(jm_encryptUseDESByKey("Grüße 你好", "secret-secret", iv), "m8zsrbQza9B0dpqTz5aacN==");
    EXPECT_EQ(jm_decryptUseDesByKey("m8zsrbQza9B0dpqTz5aacN==", "secret-secret", iv), "Grüße 你好");
    EXPECT_EQ(jm_decryptUseDesByKey("m8zsrbQza9B0dpqTz5aacN==", "another-secret", iv), std::nullopt);
    EXPECT_EQ(jm_decryptUseDesByKey("m8zsrbQza9B0dpqTz5aacN==", "short", iv), std::nullopt);
}

namespace {
// A server on this machine.
class Server {
public:
    explicit Server(int wanted = 0)  // 0: any port
        : port(wanted && server.bind_to_port("127.0.0.1", wanted) ? wanted : server.bind_to_any_port("127.0.0.1")) {
        thread = std::thread([this] { server.listen_after_bind(); });
    }
    ~Server() {
        while (!server.is_running()) std::this_thread::yield();  // until then it can't be stopped
        server.stop(), thread.join();
    }
    // Has to stay above port, which is initialised by binding this server.
    httplib::Server server;
    const int port;
    std::string Address(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }

private:
    std::thread thread;
};
}

TEST(Web, KeepsToItsLimits) {
    Server at;  // first, since it waits for those who are connected
    Library library;
    TheKit().options.network = {};
    at.server.Get("/away", [](auto&, httplib::Response& answer) { answer.set_redirect("http://example.com/"); });
    // Spaces before a 1 are valid JSON, so only the size of 5 MiB can be the reason for the error.
    at.server.Get("/long", [](auto&, httplib::Response& answer) {
        answer.set_content(std::string(5 << 20, ' ') + "1", "text/json");
    });
    // Nested too deeply to be read as JSON, so it is handed on as plain text and not as an error.
    at.server.Get("/deep", [](auto&, httplib::Response& answer) {
        answer.set_content(std::string(200, '[') + std::string(200, ']'), "text/json");
    });
    at.server.Get("/plain", [](auto&, httplib::Response& answer) { answer.set_content("hello", "text/plain"); });
    // The type says HTML and the answer is still read as JSON: the body decides. The name with a
    // blank and the value with an ampersand show that parameters are encoded.
    at.server.Get("/good", [](auto& request, httplib::Response& answer) {
        answer.set_content("{\"got\": \"" + request.get_param_value("a b") + "\"}", "text/html");
    });
    const auto get = [&](const std::string& address) {
        std::string result;
        AFClient::GET_Path(
            address, {{"a b", "c&d"}},
            [&](const Json& json, const std::string& text) { result = json.is_null() ? "text " + text : json.dump(); },
            [&](const Error&) { result = "error"; });
        WaitFor([&] { return !result.empty(); });
        return result;
    };
    EXPECT_EQ(get(at.Address("/good")), R"({"got":"c&d"})");
    for (const char* each : {"/away", "/long", "/missing"}) EXPECT_EQ(get(at.Address(each)), "error") << each;
    EXPECT_EQ(get(at.Address("/deep")).find("text [[[["), 0u);
    EXPECT_EQ(get(at.Address("/plain")), "text hello");

    const std::string file = library.folder + "/deep/file";
    bool isDone = false;
    // A download may be longer than an answer: the same 5 MiB that failed above reach the file,
    // whose folder is made on the way.
    AFClient::downloadFileWithURL(at.Address("/long"), Json::object(), file, [&](auto&, auto&) { isDone = true; }, {},
                                  {});
    WaitFor([&] { return isDone; });
    EXPECT_EQ(std::filesystem::file_size(file), (5u << 20) + 1);
    library.TakeLog();
}

TEST(Web, WhatNobodyHasHeardIsSaidAgainUntilItIsHeardOnce) {
    const int port = Server().port;  // nobody listens there any more
    Library library;
    TheKit().options.network = {};
    int failures = 0;
    WhenAllowed("start", [&] {
        AFClient::POST_Path("http://127.0.0.1:" + std::to_string(port) + "/start", {}, {},
                            [&](const Error&) { ++failures; });
    });
    EXPECT_TRUE(WaitFor([&] { return failures == 1; }));
    library.Run(5);
    EXPECT_TRUE(WaitFor([&] { return failures == 2; }));

    std::atomic<int> heard = 0;
    Server back(port);
    // One request per connection, so that none stays open and holds up this server, which here
    // ends before the library.
    back.server.set_keep_alive_max_count(1);
    // 503 counts as not heard and brings another try, 404 counts as heard and ends them. Two
    // failures came before, so the total is 4.
    back.server.Post("/start", [&](auto&, httplib::Response& answer) { answer.status = ++heard == 1 ? 503 : 404; });
    for (int i = 0; i < 40; ++i) library.Run(10), std::this_thread::sleep_for(std::chrono::milliseconds(5));
    EXPECT_TRUE(WaitFor([&] { return failures == 4; }));
    EXPECT_EQ(heard, 2) << "a server that can't answer has heard nothing";
    library.TakeLog();
}

// Four calls wait for a server in trouble, which answers each of them in another frame. The player often looks elsewhere.
TEST(Web, ServersInTroubleAreNotAskedMoreAndMoreOften) {
    Library library;
    int asked = 0, status = 500;
    TheKit().options.network = [&](const WebCall&) { return ++asked, WebReply{.status = status}; };
    const auto call = [](const char* name) {
        WhenAllowed(name, [] { AFClient::POST_Path("https://publisher.test/start", {}, {}, [](const Error&) {}); });
    };
    for (const char* each : {"configuration", "parameters", "conversionData"}) call(each), library.Run(0.3);
    for (int minute = 0; minute < 90; ++minute) {
        if (minute % 6 == 0) call("active");
        asked = 0;
        library.Run(60);
        // The pauses grow: 20 calls a minute are allowed at first and 5 from the third minute on,
        // however often active comes back. At least 3 must remain, or the kit would have given up.
        EXPECT_LE(asked, minute < 2 ? 20 : 5) << "in minute " << minute;
        EXPECT_GE(asked, 3) << "in minute " << minute;
    }
    status = 200;
    // Long enough for the longest pause to end, so that the waiting calls succeed and the pause is
    // reset.
    library.Run(600);
    asked = 0, status = 500;
    call("active");
    library.Run(6);
    EXPECT_EQ(asked, 2) << "the next trouble begins with a short pause again";
    library.TakeLog();
}

TEST(Web, PlainTextStaysOnThisMachine) {
    Library library;
    // What stands before an @ is a user name, and a known address followed by a dot is only the
    // start of another name. Both lead to other.host and mustn't be sent.
    for (const auto& [address, isSent] : {std::pair("https://other.host/", true),
                                          {"http://127.0.0.1:8080/a", true},
                                          {"http://localhost", true},
                                          {"http://[::1]:8080/?a", true},
                                          {"http://log.test/api", true},  // of debug mode
                                          {"http://other.host/", false},
                                          {"http://127.0.0.1.other.host/", false},
                                          {"http://127.0.0.1:x@other.host/", false},
                                          {"http://log.test.other.host/", false},
                                          {"http://log.test@other.host/", false},
                                          {"file:///etc/passwd", false}}) {
        library.calls.clear();
        NetworkHelper::noworkGetWithURL(address, [](auto&, auto&, auto&) {});
        EXPECT_EQ(library.calls.size(), isSent) << address;
    }
    library.Run(0.1);
    library.TakeLog();
}

TEST(Web, NothingIsUploadedWithoutItsFile) {
    Library library;
    std::string heard;
    const auto upload = [&](const AFClient::File& file) {
        // A file that can't be read ends the upload before anything reaches the network, while
        // bytes given directly need no file.
        AFClient::Upload_Path("publisher.test/upload", {{"a", 1}}, {file}, {},
                              [&](const Error& error) { heard = error.description; });
        library.Run(0.1);
        return library.calls.size();
    };
    EXPECT_EQ(upload({.name = "photo", .url = library.folder + "/photo.png"}), 0u);
    EXPECT_EQ(heard, library.folder + "/photo.png cannot be read");
    EXPECT_EQ(upload({.name = "photo", .data = "bytes"}), 1u);
    library.TakeLog();
}

TEST(Web, QuittingWaitsForTheLastReportAlone) {
    // Above the server, whose threads may still use them while it shuts down.
    std::atomic<bool> isReported = false, isOver = false;
    Server at;
    Library library;
    TheKit().options.network = {};
    at.server.Get("/silent", [&](auto&, auto&) {
        while (!isOver) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    });
    at.server.Post("/api/app/DataReport/DataReport", [&](auto& request, httplib::Response& answer) {
        isReported = request.body.find("\"exit\"") != request.body.npos;
        answer.set_content("{}", "text/json");
    });
    AdManager::sharedManager();
    KRApisManager::sharedManager().baseGameLogUrl = at.Address("");
    AFClient::GET_Path(at.Address("/silent"), Json::object(), {}, {});
    const auto start = std::chrono::steady_clock::now();
    // Has to return with the report delivered, since no frame follows before isReported is
    // checked. The silent call is still open and mustn't be waited for, which the limit of 4
    // seconds shows.
    Tell(Moment::WillTerminate);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
    EXPECT_TRUE(isReported);
    // Lets the silent handler go, or the server's end would wait for it forever. A return from the
    // test before this line would hang it, so the checks above must not leave early.
    isOver = true;
    library.TakeLog();
}
