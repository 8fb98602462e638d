/*
 * Tests who the player is: whether a save from another computer is behind, when a login counts,
 * and how the local login answers. The identity tests put a switches file into the local server's
 * folder, then move the save to a new place and count how often the server is asked. The other two
 * call the session and the login directly and compare codes and texts.
 */
#include "engine/system/files.h"
#include "game/data/program/settings_values.h"
#include "game/online/handed_down.h"
#include "game/online/switches/config_switches.h"
#include "game/services/accounts/install_identity.h"
#include "game/services/accounts/user_session.h"
#include "tests/game/online/online_world.h"

#include <algorithm>
#include <filesystem>

namespace {
class IdentityTest : public testing::Test {
protected:
    // The folder must exist before Tell writes its file there.
    IdentityTest() { std::filesystem::create_directories(world.server.folder), Connect(); }
    void Connect() { world.Plug(), world.Connect(&AppSettingsRow::serverUrl, "/settings/"); }
    void Tell(int ours, int theirs) {
        const std::string id = Service<SettingsValues>().generatedId;
        WriteFile(
            world.server.folder + "/switches.json",
            fmt::format(R"({{"keep": {{"player_number": {}}}, "numbers": {{"lumbrook.{}": {}}}}})", ours, id, theirs));
        ConfigSwitches::Fetch();
        world.Run(0.1s);
    }
    void MoveTo(const std::string& computer) {  // where the game began
        // The other device must be in the save before the restart, so that the new start finds a
        // game that began elsewhere. The connection is made again afterwards.
        SaveStore::Save("device_id", computer);
        world.Restart();
        Connect();
        world.Run(2s);
    }
    long Check() {  // returns how often the server was asked
        world.server.heard.clear();
        // Started twice on purpose: the second start must not send the question again.
        InstallIdentity::Start();
        InstallIdentity::Start();
        world.Run(0.1s);
        return std::ranges::count(world.server.heard, "/settings/value", &LocalServer::Request::path);
    }

    OnlineWorld world;
};
}

TEST_F(IdentityTest, ASaveThatIsBehindIsNoticedUntilItHasCaughtUp) {
    Tell(5, 6);
    EXPECT_EQ(Check(), 0) << "the game began here";
    MoveTo("another computer");
    // A question without a network must not count as answered, or the save that is behind would go
    // unnoticed.
    world.isOnline = false;
    Check();
    world.isOnline = true;
    EXPECT_EQ(Check(), 1) << "it had not answered";
    ASSERT_EQ(InstallIdentity::GetPending().size(), 1u);
    // The answer is known now, so there is nothing left to ask.
    EXPECT_EQ(Check(), 0);
    MoveTo("another computer");
    EXPECT_TRUE(InstallIdentity::HasPending());

    // Both numbers are 6 now, so the save has caught up and the warning must go.
    Tell(6, 6);
    MoveTo("another computer");
    EXPECT_FALSE(InstallIdentity::HasPending());
    EXPECT_EQ(Check(), 0) << "this computer is known now";
}

TEST(UserSession, CountsNoLogin) {
    OnlineWorld world;
    std::string heard;
    Service<UserSession>().changed.Add(
        {}, [&](bool success, const std::string& message) { heard += (success ? "yes: " : "no: ") + message + '\n'; });
    UserSession::Login(1);
    Service<Application>().online = false;
    UserSession::Login(1);
    // No frame runs in this test, so both refusals must come within the call itself.
    EXPECT_EQ(heard, "no: the login is done\nno: there is no network\n");
    EXPECT_FALSE(UserSession::IsLoggedIn());
    EXPECT_EQ(Service<HandedDown>().user().id, "");
    EXPECT_EQ(LocalLogin::GetUser()->id, Application::DeviceId() + "@lumbrook");

    const auto code = [](auto ask) {
        // Stays at -1 if no answer comes within the call, so a late or missing one fails the
        // comparison.
        int code = -1;
        ask([&](int answer, const std::string&) { code = answer; });
        return code;
    };
    const auto sync = [](UserSession::Answer done) { UserSession::SyncArchive(std::move(done), true); };
    // The network is still off here, yet the missing login is told: it is checked before the
    // network.
    EXPECT_EQ(code(sync), UserSession::NotLoggedIn);
    UserSession::SetLoggedIn(true);  // as an older save may have it
    EXPECT_EQ(code(sync), UserSession::Offline);
    Service<Application>().online = true;
    // Logged in and online, the sync still fails, while CheckReady finds everything in place.
    EXPECT_EQ(code(sync), UserSession::Failed);
    EXPECT_EQ(code(&UserSession::CheckReady), UserSession::Ready);
    Service<HandedDown>().onSessionLost();
    EXPECT_FALSE(UserSession::IsLoggedIn());
}

TEST(LocalLogin, FailsOnceWhenNothingWasReady) {
    TestWorld world;
    Services services;
    // Added before there is an Application among these services, so the first login finds no id
    // and answers no. It must not spoil the next one, which works as soon as the id is there.
    LocalLogin& local = services.Add<LocalLogin>();
    services.Add<Application>(Application::Settings{.dataFolder = "/dev/shm"});
    std::string answers;
    const auto note = [&](bool success) { answers += success ? "yes " : "no "; };
    LocalLogin::Login(note);
    local.idText = "user:ada";
    LocalLogin::Login(note);
    EXPECT_EQ(answers, "no yes ");
    EXPECT_EQ(LocalLogin::GetUser()->id, "user:ada");
    LocalLogin::SignOut();
    EXPECT_FALSE(LocalLogin::IsLoggedIn());
}
