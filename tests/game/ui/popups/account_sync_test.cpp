#include "game/ui/popups/account/account_sync.h"
#include "engine/system/application.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/progress/game_data_manager.h"
#include "game/save/save_archive.h"
#include "game/services/analytics.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/account_panels.h"
#include "tests/test_world.h"

namespace {
// A server that answers as the test says.
class ToldSession : public SyncSession {
public:
    bool isLoggedIn = true, isTokenGood = true, isAccountEmpty = false;
    int requests = 0;
    Answer waiting;               // for an archive
    std::vector<int> codes = {};  // of the next requests; then all is well
    Signal<bool, const std::string&> changed;

    bool IsLoggedIn() const override { return isLoggedIn; }
    void SetLoggedIn(bool on) override { isLoggedIn = on; }
    bool IsAccountEmpty() const override { return isAccountEmpty; }
    bool IsTokenGood() const override { return isTokenGood; }
    void Login(int) override {}
    Signal<bool, const std::string&>& Changed() override { return changed; }
    void CheckReady(Answer done) override { done(isLoggedIn ? 0 : 1, ""); }
    void SyncArchive(Answer done, bool) override {
        ++requests;
        waiting = std::move(done);
    }
    void Request(const Value&, Answer done) override {
        ++requests;
        const int code = codes.empty() ? 0 : codes.front();
        if (!codes.empty()) codes.erase(codes.begin());
        done(code, "answer");
    }
};

class AccountSyncTest : public testing::Test {
protected:
    AccountSyncTest() {
        Service<Application>().online = true;
        OnDemand<AccountSync>().session = std::make_unique<ToldSession>();
        Service<Analytics>().onEvent.Add({}, [this](const std::string& name, const std::string& value) {
            if (name == "account") told += value + ' ';
        });
    }
    ToldSession& Session() { return static_cast<ToldSession&>(*AccountSync::Flow().session); }
    int Mode() {  // 0: the panel is closed
        const auto panel = PanelManager::Top<AccountSyncPanel>();
        return panel ? panel->mode : 0;
    }

    TestWorld world{"scenes/stage.json"};
    std::string told;
};
}

TEST_F(AccountSyncTest, TheAnswerWaitsUntilThePlayerHasSeenThatSomethingHappens) {
    AccountSync::RestoreArchive();
    EXPECT_EQ(Mode(), AccountSync::Fetching);
    const double played = PerFrameCallbacker::get_PlayTimeSeconds();
    world.Run(0.5s);
    Session().waiting(0, "");  // there is none
    world.Run(1s);
    EXPECT_EQ(Mode(), AccountSync::Fetching);
    world.Run(1s);
    EXPECT_EQ(Mode(), AccountSync::Ended);
    EXPECT_LT(PerFrameCallbacker::get_PlayTimeSeconds() - played, 1);

    AccountSync::RestoreArchive();
    world.Run(3s);
    EXPECT_EQ(Mode(), AccountSync::Waiting);
    Session().waiting(2, "");  // the network was gone for a moment
    EXPECT_EQ(Session().requests, 3);
    Session().waiting(4, "no");
    EXPECT_EQ(Mode(), AccountSync::SignedOut);
}

TEST_F(AccountSyncTest, WhoeverStopsOrClosesItKeepsHisGame) {
    AccountSync::RestoreArchive();
    const SyncSession::Answer late = Session().waiting;
    PanelManager::Top<AccountSyncPanel>()->UseLocal();
    world.Run(0.1s);
    EXPECT_EQ(Mode(), AccountSync::SignedOut);
    late(0, "3600|001");
    EXPECT_EQ(Mode(), AccountSync::SignedOut);
    BasePanel::CloseTop();

    Session().isLoggedIn = true;
    AccountSync::RestoreArchive();
    BasePanel::CloseTop();  // by its cross
    Session().waiting(0, "3600|001");
    world.Run(3s);
    EXPECT_FALSE(PanelManager::Top());
    EXPECT_TRUE(SaveStore::Save("still_saving", true));
}

TEST_F(AccountSyncTest, WithoutNetworkOrSessionItSaysSo) {
    Service<Application>().online = false;
    AccountSync::RestoreArchive();
    EXPECT_EQ(Mode(), AccountSync::Waiting);
    world.Run(1.2s);
    EXPECT_EQ(Mode(), AccountSync::SignedOut);
    AccountSync::Close();
    Service<Application>().online = true;
    Session().isTokenGood = false;
    AccountSync::RestoreArchive();
    EXPECT_EQ(Mode(), AccountSync::SignedOut);
    AccountSync::Close();
    Session().isLoggedIn = false, Session().isAccountEmpty = true;
    AccountSync::RestoreArchive();
    EXPECT_FALSE(PanelManager::Top());
    AccountSync::RefreshState();
    EXPECT_EQ(Mode(), AccountSync::NoAccount);
}

// The game of another day comes back. Nothing of the running one is written over it.
TEST_F(AccountSyncTest, AnArchiveTakesThePlaceOfTheGame) {
    GameDataManager::AddCoins(700, true);
    world.Run(0.1s);
    const int coins = GameDataManager::GetCoins();
    const std::string bytes = SaveArchive::ExportAll().value();
    std::string archive = "60|";
    for (const char each : bytes) archive += fmt::format("{:03}", static_cast<unsigned char>(each));
    GameDataManager::AddCoins(50, true);
    world.Run(0.1s);
    AccountSync::RestoreArchive();
    Session().waiting(0, archive);
    world.Run(2.5s);
    EXPECT_EQ(Mode(), AccountSync::Restored);
    GameDataManager::AddCoins(1, true);
    world.Run(0.1s);
    PanelManager::Top<AccountSyncPanel>()->Quit();
    EXPECT_TRUE(Service<Application>().quitting);
    world.Restart();
    EXPECT_EQ(GameDataManager::GetCoins(), coins);
    world.Log();
}

TEST_F(AccountSyncTest, TheFirstSignInIsToldOnce) {
    const auto signIn = [&](int code) {
        AccountSync::Login(1);
        Session().changed.Send(true, "");
        Session().waiting(code, "");
    };
    signIn(4), signIn(0), signIn(0);
    EXPECT_EQ(told, "failed_kind_1 signed_in_later_kind_1 ");
}

TEST_F(AccountSyncTest, WhoeverFirstPlaysWithoutIsToldToo) {
    AccountSync::RefreshState();
    PanelManager::Top<AccountSyncPanel>()->Confirm();
    AccountSync::Login(2);
    Session().changed.Send(true, "");
    Session().waiting(0, "");
    EXPECT_EQ(told, "dismissed signed_in_on_day_1_kind_2 ");
}

TEST_F(AccountSyncTest, CallsWaitForASignIn) {
    std::string heard;
    const auto ask = [&](std::vector<int> codes) {
        heard.clear();
        Session().codes = std::move(codes);
        AccountSync::Request(
            {}, [&](const std::string& answer) { heard += answer; },
            [&](int code, const std::string&) { heard += std::to_string(code); });
    };
    for (const auto& [code, answer] : std::map<int, std::string>{{0, "answer"}, {1, ""}, {2, "103"}, {7, "0"}}) {
        ask({code});
        EXPECT_EQ(heard, answer) << code;
    }
    ask({1});
    EXPECT_EQ(Mode(), AccountSync::SignedOut);
    BasePanel::CloseTop();
    EXPECT_EQ(heard, "104");
    ask({1});
    AccountSync::Dismiss();  // he plays without
    EXPECT_EQ(heard, "104");
    ask({3, 1});  // the second try needs it, too
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(heard, "");
        EXPECT_EQ(Mode(), AccountSync::SignedOut);
        AccountSync::Login(1);
        Session().changed.Send(true, "");
        Session().waiting(0, "");
    }
    EXPECT_EQ(heard, "answer");
    EXPECT_FALSE(PanelManager::Top());
}

TEST_F(AccountSyncTest, ACheckSaysWhoIsSignedInAndMayFetchHisGame) {
    std::string heard;
    const auto tell = [&](int result) { heard += std::to_string(result); };
    const struct {
        bool isLoggedIn, isOnline, fetches;
        std::string heard;
        int mode;
    } cases[] = {
        {true, true, false, "1", AccountSync::Ended},    {false, true, false, "0", AccountSync::Ended},
        {true, false, false, "0", AccountSync::Ended},   {true, false, true, "0", AccountSync::Ended},
        {false, true, true, "", AccountSync::SignedOut},
    };
    for (const auto& each : cases) {
        heard.clear();
        Session().isLoggedIn = each.isLoggedIn;
        Service<Application>().online = each.isOnline;
        AccountSync::CheckAndSync(tell, each.fetches);
        EXPECT_EQ(heard, each.heard);
        EXPECT_EQ(Mode(), each.mode);
    }
}
