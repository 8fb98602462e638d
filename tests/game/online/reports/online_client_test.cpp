#include "game/online/reports/online_client.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/online/reports/pending_record_queue.h"
#include "game/save/save_archive.h"
#include "game/save/save_step.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "tests/game/online/online_world.h"
#include "tools/local_server/report_server.h"

#include <numeric>

namespace {
class OnlineClientTest : public testing::Test {
protected:
    OnlineClientTest() { Connect(true); }

    void Connect(bool isOnline) {
        world.Plug();
        world.Connect(&AppSettingsRow::reportUrl, "/reports/");
        const_cast<AppSettingsRow&>(App::GetSdkSettings()).applicationKey = "test";
        SetOnline(isOnline);
    }
    void SetOnline(bool isOnline) { Service<Application>().online = isOnline; }
    void Kill(bool isOnline) {
        world.Restart();
        Connect(isOnline);
    }
    static void TellOrigin() { OnlineClient::OnAttributionReport(R"({"af_status":"Organic"})"); }

    // Frames as long as that, which only count for those who run every frame.
    static void Pass(int frames, float seconds) {
        for (; frames > 0; --frames) {
            const SaveStep step;
            Clock& clock = Service<Clock>();
            clock.date += seconds, clock.sinceBoot += seconds, clock.unscaledDelta = seconds;
            Service<WebRequests>().Deliver();
            Service<PerFrameCallbacker>().Tick();
        }
    }
    void Tell(int count) {
        for (; count > 0; --count) OnlineClient::ReportEvent("step", {std::to_string(told++)});
    }
    // Of these events, as the server has them.
    std::vector<int> Heard() {
        std::vector<int> heard;
        for (const auto& each : ReadReports(world.server.folder))
            if (each["event"] == "event") heard.push_back(std::stoi(each["text1"].get<std::string>()));
        return heard;
    }
    std::vector<int> AllTold() const {
        std::vector<int> all(told);
        std::iota(all.begin(), all.end(), 0);
        return all;
    }
    int Calls(const std::string& path) {
        return std::ranges::count(world.server.heard, path, &LocalServer::Request::path);
    }

    OnlineWorld world;
    int told = 0;
};
}

// A whole day without network, and a game that is killed again and again: before, while and after the server hears of it.
TEST_F(OnlineClientTest, TellsTheServerEverythingOnce) {
    TellOrigin();
    Pass(3, 1);
    SetOnline(false);
    for (int hour = 0; hour < 24; ++hour) {
        for (int minute = 0; minute < 60; ++minute) {
            Tell(1);
            Pass(1, 60);
        }
        if (hour % 5 == 4) Kill(false);
    }
    EXPECT_GT(PendingRecordQueue::FileCount(), 30);
    EXPECT_EQ(Heard(), std::vector<int>());
    for (int i = 0; i < 10; ++i) {
        Kill(true);
        Pass(1 + i, 0.02f);
    }
    Pass(400, 0.02f);
    std::vector<int> heard = Heard();
    std::ranges::sort(heard);  // by time they are nearly in order
    EXPECT_EQ(heard, AllTold());
    EXPECT_EQ(PendingRecordQueue::Count(), 0);
    EXPECT_EQ(PendingRecordQueue::FileCount(), 0);
    EXPECT_EQ(Calls("/reports/register"), 1);
}

TEST_F(OnlineClientTest, SendsBatchesOneAfterTheOther) {
    TellOrigin();
    Pass(5, 0.02f);  // it is registered, and the server knows of the start
    Tell(45);
    const int before = Calls("/reports/records");
    Pass(1, 119);
    EXPECT_EQ(Calls("/reports/records"), before);
    Pass(10, 1);
    EXPECT_EQ(Calls("/reports/records"), before + 3);
    EXPECT_EQ(Heard(), AllTold());
    const auto records = ReadReports(world.server.folder);
    for (std::size_t i = 1; i < records.size(); ++i)
        EXPECT_LT(records[i - 1]["time"].get<std::int64_t>(), records[i]["time"].get<std::int64_t>());
}

TEST_F(OnlineClientTest, SendsAFailedBatchOnceMore) {
    TellOrigin();
    Pass(5, 0.02f);
    Tell(3);
    int calls = 0;
    auto& network = Service<WebRequests>().standIn;
    const auto served = network;
    network = [&](const WebRequest& request) {
        ++calls;
        served(request);  // the server has it, but nobody hears so
        return WebAnswer{.error = "cut off"};
    };
    Pass(20, 10);
    EXPECT_EQ(calls, 2);
    network = served;
    Pass(13, 10);
    EXPECT_EQ(Heard(), AllTold());
}

TEST_F(OnlineClientTest, DropsOnlyWhatTheServerRefuses) {
    TellOrigin();
    Pass(5, 0.02f);
    Tell(45);
    auto& network = Service<WebRequests>().standIn;
    const auto served = network;
    const auto refuse = [&](const std::string& part, const char* answer) {
        network = [=](const WebRequest& request) {
            const bool isRefused = request.body.find(part) != std::string::npos;
            return isRefused ? WebAnswer{.status = 200, .body = answer} : served(request);
        };
        Pass(13, 10);
        Pass(100, 0.02f);
    };
    refuse("data=", R"({"code": 10130, "message": "the signature is wrong"})");  // that's no fault of theirs
    refuse("data=", "<html>Please log in to this network</html>");
    EXPECT_EQ(Heard(), std::vector<int>());
    refuse("%22text1%22%3A%227%22", R"({"code": 3, "message": "this is no record"})");
    std::vector<int> all = AllTold();
    std::erase(all, 7);
    EXPECT_EQ(Heard(), all);
    EXPECT_EQ(PendingRecordQueue::Count(), 0);
}

TEST_F(OnlineClientTest, RegistersWhenTheServerCanHearIt) {
    SetOnline(false);
    TellOrigin();
    Pass(60, 60);
    SetOnline(true);
    world.isOnline = false;  // but the server is down
    const auto served = Service<WebRequests>().standIn;
    int calls = 0;
    Service<WebRequests>().standIn = [&](const WebRequest& request) { return ++calls, served(request); };
    Pass(1000, 1);
    EXPECT_EQ(calls, 6);
    world.isOnline = true;
    TellOrigin();  // as the next start does
    Pass(2, 1);
    EXPECT_TRUE(OnlineClient::HasUserId());
    TellOrigin();
    Pass(2, 1);
    EXPECT_EQ(Calls("/reports/register"), 1);
}

// What waits here is for this computer to tell, whoever's game it takes over. An old save of its own has told it.
TEST_F(OnlineClientTest, OnlyASaveThatIsBroughtBackEmptiesTheQueue) {
    Pass(1, 1);
    const std::string anothers = *SaveArchive::ExportAll();
    Tell(100);
    Pass(1, 1);
    Kill(false);
    Pass(1, 1);
    ASSERT_TRUE(CloudSaveManager::ImportArchiveBytes(anothers).success);
    Kill(false);
    Pass(1, 1);
    EXPECT_EQ(PendingRecordQueue::Count(), 80);
    EXPECT_EQ(PendingRecordQueue::FileCount(), 1);
    App::FlushSaveIndex();
    Kill(false);
    Pass(1, 1);
    EXPECT_EQ(PendingRecordQueue::Count(), 1);  // this start
    EXPECT_EQ(PendingRecordQueue::FileCount(), 0);
    EXPECT_FALSE(std::filesystem::exists(Application::PersistentPath() + "/reports"));
}

// Worked out with another tool, or game and server could be wrong together.
TEST_F(OnlineClientTest, SignsAsTheServerExpects) {
    EXPECT_EQ(OnlineClient::ApplicationId(), "test.lumbrook.1.0.0");
    EXPECT_EQ(OnlineClient::Sign("the text that is signed", "1767225600907"), "32582edf381dcaffa2a433fc75cef1fd");
    EXPECT_EQ(OnlineClient::Sign({{"time", "907"}, {"b", "2"}, {"a", "1"}}), OnlineClient::Sign("12907", "907"));
}

TEST_F(OnlineClientTest, TellsASignedAnswerFromAllOthers) {
    const struct {
        std::string answer;
        int code;
    } cases[] = {
        {"", QueryResult::Genuine},  // the server's own
        {R"({"code":0,"data":{"text":"{}","sign":"wrong"}})", QueryResult::WrongSignature},
        {R"({"code":0,"data":{}})", QueryResult::Refused},
        {R"({"code":7})", QueryResult::Refused},
        {R"({"code":10131})", QueryResult::Outdated},
        {R"({"code":10132})", QueryResult::Unknown},
        {R"({"code":10132,"message":"it has expired"})", QueryResult::Expired},
        {"error", QueryResult::NoAnswer},
    };
    const auto served = Service<WebRequests>().standIn;
    for (const auto& each : cases) {
        Service<WebRequests>().standIn = [&](const WebRequest& request) {
            if (each.answer == "error") return WebAnswer{.status = 500};
            return each.answer.empty() ? served(request) : WebAnswer{.status = 200, .body = each.answer};
        };
        std::optional<QueryResult> heard;
        OnlineClient::SendQuery("version 1", [&](const QueryResult& result) { heard = result; });
        Pass(1, 0.02f);
        ASSERT_TRUE(heard) << each.answer;
        EXPECT_EQ(heard->code, each.code) << each.answer;
        EXPECT_EQ(heard->text, each.code == QueryResult::Genuine ? "{}" : "") << each.answer;
    }
}

TEST_F(OnlineClientTest, AsksForTheValueOfThisUser) {
    std::optional<std::string> value = "before";
    const auto ask = [&] {
        OnlineClient::FetchUserValue([&](const std::optional<std::string>& heard) { value = heard; });
        Pass(1, 0.02f);
        return value;
    };
    EXPECT_EQ(ask(), std::nullopt);  // it has none yet
    TellOrigin();
    Pass(5, 0.02f);
    EXPECT_EQ(ask(), "1");  // the start of the game
}
