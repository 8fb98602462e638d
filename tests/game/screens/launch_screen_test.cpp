#include "game/screens/launch_screen.h"
#include "engine/scene/scene.h"
#include "engine/system/files.h"
#include "game/data/program/resource_version.h"
#include "game/online/switches/config_switches.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "game/services/analytics.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "tests/game/online/update/new_data.h"

#include <filesystem>

namespace fs = std::filesystem;

using Phase = LaunchScreen::Phase;
constexpr auto launch = "scenes/launch.json";

TEST(LaunchScreen, LeadsHomeWithinASecond) {
    TestWorld world(launch);
    SaveStore::Save("first_run_begun", true);
    world.Run(0.3s);
    EXPECT_EQ(world.The<LaunchScreen>().phase, Phase::Loading);
    EXPECT_NE(world.State().find("Setting up the board"), std::string::npos);
    world.Run(0.7s);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
}

TEST(LaunchScreen, LeadsANewPlayerStraightIntoHisFirstRoom) {
    TestWorld world(launch);
    std::set<std::string> scenes;
    Service<Scene>().loaded.Add({}, [&] { scenes.insert(Service<Scene>().current); });
    world.Run(2s);
    EXPECT_EQ(scenes, std::set<std::string>{"scenes/run.json"});
}

TEST(LaunchScreen, ComesAgainWithAnotherQuality) {
    TestWorld world("scenes/home.json");
    GameRoot& root = GameRoot::get_Instance();
    for (const auto& [level, isLow] : {std::pair(0, true), {3, true}, {1, false}}) {
        root.SetQualityLevel(level);
        world.Run(0.02s);
        EXPECT_EQ(Service<Scene>().current, launch);
        EXPECT_EQ(root.lowQuality, isLow) << level;
        world.Run(2s);
    }
}

static std::map<std::string, std::pair<fs::file_time_type, std::string>> AllFiles() {
    std::map<std::string, std::pair<fs::file_time_type, std::string>> files;
    for (const fs::path& file : fs::recursive_directory_iterator(Application::PersistentPath()))
        if (fs::is_regular_file(file)) files[file] = {fs::last_write_time(file), ReadFile(file).value_or("")};
    return files;
}

TEST(LaunchScreen, AnOlderProgramOnlySaysSo) {
    TestWorld world(launch);
    SaveStore::Save("app_version", std::string("9.0.0"));
    world.Restart();
    const auto before = AllFiles();
    world.Run(12s);
    EXPECT_EQ(Service<Scene>().current, launch);
    SaveStore::Save("coins", 5);
    SaveStore::Delete("app_version");
    EXPECT_THROW(SaveStore::DeleteAll(), std::exception);
    world.Click(*world.The<MessagePopup>().okButton);
    EXPECT_TRUE(Service<Application>().quitting);
    Service<Application>().onQuit.Send();
    EXPECT_EQ(AllFiles(), before);
}

namespace {
// New data wait on a server, from which a package comes in 20 seconds.
class LaunchUpdateTest : public testing::Test {
protected:
    LaunchUpdateTest() {
        SaveStore::Save("first_run_begun", true);
        NewData::Connect(world);
        NewData::Publish(world, "1.1", 777);
        GameRoot::get_Instance().challengeStep = 7;  // only this game knows
        while (world.server.heard.empty()) world.Run(0.02s);
        Service<WebRequests>().standInSeconds = 20;
    }
    void Skip() { world.Click(*Scene::Find("Skip")->Get<Button>()); }
    bool IsAnew() { return GameRoot::get_Instance().challengeStep == 0; }
    void ExpectHome(const char* version) {
        for (int frames = 0; frames < 100 && Service<Scene>().current == launch; ++frames) world.Run(0.02s);
        EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
        EXPECT_EQ(ResourceVersion::get_Current().text, version);
    }

    OnlineWorld world{launch};
};
}

TEST_F(LaunchUpdateTest, TheGameBeginsAnewWithNewerFiles) {
    LaunchScreen& screen = world.The<LaunchScreen>();
    world.Run(9.7s);
    EXPECT_EQ(screen.phase, Phase::Checking);
    EXPECT_NEAR(screen.progress, 0.5f, 0.05f);
    EXPECT_FALSE(screen.canSkip);
    world.Run(0.3s);
    EXPECT_TRUE(screen.canSkip);
    world.Run(9.9s);
    EXPECT_FALSE(IsAnew());
    for (int frames = 0; frames < 20 && !IsAnew(); ++frames) world.Run(0.02s);
    EXPECT_TRUE(IsAnew());
    ExpectHome("1.1");
    EXPECT_EQ(Analytics::GetSessionCount(), 1) << "he has started it once";
    EXPECT_TRUE(GameDataManager::get_Instance().firstSession);
}

TEST_F(LaunchUpdateTest, WhoSkipsPlaysWithTheOldOnes) {
    world.Run(10s);
    Skip();
    world.Run(0.04s);
    EXPECT_FALSE(IsAnew());
    ExpectHome("1.0");
}

TEST_F(LaunchUpdateTest, WhoSkipsWhenAllIsThereOnlySkipsTheBar) {
    world.The<LaunchScreen>().fillSpeed = 1;
    world.Run(20.2s);
    EXPECT_FALSE(IsAnew());
    Skip();
    world.Run(0.04s);
    EXPECT_TRUE(IsAnew());
    ExpectHome("1.1");
}

TEST(LaunchScreen, DoesNotWaitForServersThatAreSilent) {
    OnlineWorld world(launch);
    SaveStore::Save("first_run_begun", true);
    world.Connect(&AppSettingsRow::serverUrl, "/settings/");
    Service<WebRequests>().standInSeconds = 60;
    ConfigSwitches::Fetch("", {}, 60);
    world.Run(9s);
    EXPECT_EQ(Service<Scene>().current, launch);
    world.Run(2s);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
}

TEST(LaunchScreen, OffersADownload) {
    OnlineWorld world(launch);
    SaveStore::Save("first_run_begun", true);
    world.Run(0.2s);
    LaunchScreen& screen = world.The<LaunchScreen>();
    screen.versionRecord = {
        .version = "1.7", .message = "", .address = OnlineWorld::address + std::string("/update/1.7.zip")};
    WriteFile(world.server.folder + "/update/1.7.zip", std::string(4 << 20, 'x'));
    world.isOnline = false;
    screen.ShowDownloadOffer();
    world.Run(5s);
    EXPECT_EQ(Service<Scene>().current, launch) << "it waits for the player";
    world.Click(*PanelManager::Top<MessagePopup>()->okButton);
    world.Run(0.04s);
    EXPECT_EQ(screen.phase, Phase::Failed);
    world.isOnline = true;
    Service<WebRequests>().standInSeconds = 4;
    world.Run(0.02s);
    world.Click(*Scene::Find("Again")->Get<Button>());
    world.Run(3.02s);
    EXPECT_NE(world.State().find("3 of 4 MB · 75%"), std::string::npos) << world.State("Progress");
    world.Run(1s);
    EXPECT_EQ(ResourceVersion::GetPackageVersion(), "1.7");
    const Ref<MessagePopup> prompt = PanelManager::Top<MessagePopup>();
    world.Click(*prompt->okButton);
    EXPECT_EQ(PanelManager::Top<MessagePopup>(), prompt);
    world.Click(*prompt->cancelButton);
    world.Run(1s);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
}

TEST(LaunchScreen, TellsOfANewProgram) {
    OnlineWorld world(launch);
    SaveStore::Save("first_run_begun", true);
    world.Connect(&AppSettingsRow::serverUrl, "/settings/");
    WriteFile(world.server.folder + "/update_offer.json",
              R"({"default": {"version": "1.0.1", "info": {"text": "online_update_offer"}}})");
    world.Run(3s);
    EXPECT_NE(world.State().find("There is a newer Lumbrook."), std::string::npos);
    EXPECT_EQ(Service<Scene>().current, launch);
    world.Click(*PanelManager::Top<MessagePopup>()->cancelButton);
    world.Run(1s);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
}
