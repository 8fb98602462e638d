#include "app/server_settings.h"
#include "app/simple_player.h"
#include "engine/system/web_request.h"
#include "game/combat/hero/player_controller.h"
#include "game/online/consent.h"
#include "game/run/game_root.h"
#include "tests/test_world.h"

#include <filesystem>
#include <sstream>

namespace fs = std::filesystem;

namespace {
struct Traces {
    int requests = 0;
    std::string notes;            // in the log of what happens
    std::set<std::string> files;  // beside the save
    std::set<std::string> keys;   // in it
};
}

// A whole start and a run, with a network.
static Traces Play(bool hasAgreed) {
    Traces left;
    TestWorld world("scenes/launch.json");
    if (hasAgreed) Consent::Give();
    debugLog = true;
    world.Restart();
    Service<Application>().online = true;
    Service<WebRequests>().standIn = [&](const WebRequest&) { return ++left.requests, WebAnswer{.status = 200}; };
    world.Run(2s);
    EXPECT_NE(Service<Scene>().current, "scenes/launch.json");  // nobody waits
    SimplePlayer player(world);
    for (int i = 0; i < 20; ++i) {
        debugLog = true;  // the game soon switches it off
        player.Play(5s);
    }
    debugLog = false;
    EXPECT_TRUE(GameRoot::get_Instance().hero);
    left.notes = world.Log();
    left.keys = SaveStore::GetKeys();
    for (const fs::path& each : fs::directory_iterator(Application::PersistentPath()))
        left.files.insert(each.filename());
    return left;
}

// As the game is delivered. So it makes no difference whether the player has agreed that it talks to servers.
TEST(Online, IsNotThereWithoutAddresses) {
    Traces before = Play(false);
    const Traces after = Play(true);
    before.keys.insert("agreed");
    EXPECT_EQ(after.requests, 0);
    EXPECT_EQ(after.keys, before.keys);
    EXPECT_EQ(after.files, (std::set<std::string>{"home", "save", "save.lock"}));  // the first is the player's own
    std::istringstream notes(after.notes);
    for (std::string line; std::getline(notes, line);)
        EXPECT_TRUE(line.starts_with("services: ") || line.starts_with("ads: ") || line.starts_with("The ")) << line;
}

TEST(Online, BeginsWhenThePlayerHasAgreed) {
    ServerSettings::all = ServerSettings::StandIn("http://127.0.0.1:1");
    TestWorld world("scenes/launch.json");
    ServerSettings::all.clear();
    ASSERT_FALSE(App::GetSdkSettings().reportUrl.empty());
    Service<Application>().online = true;
    std::set<std::string> asked;
    Service<WebRequests>().standIn = [&](const WebRequest& request) {
        asked.insert(request.url.substr(0, request.url.find('?')));
        return WebAnswer{.error = "nobody answers"};
    };
    world.Run(70s);
    EXPECT_EQ(asked, std::set<std::string>());
    Consent::Give();
    world.Run(1s);
    for (const std::string each :
         {"time", "settings/switches", "settings/ads", "api/Activity/GetActivitiesWithChannel"})
        EXPECT_TRUE(asked.contains("http://127.0.0.1:1/" + each)) << each;
}
