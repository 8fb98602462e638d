#include "game/screens/launch_screen.h"
#include "engine/scene/scene.h"
#include "engine/system/files.h"
#include "game/data/program/resource_version.h"
#include "game/run/game_root.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "tests/test_world.h"

#include <filesystem>

namespace fs = std::filesystem;

using Phase = LaunchScreen::Phase;
constexpr auto launch = "scenes/launch.json";

TEST(LaunchScreen, LeadsHomeWithinASecond) {
    TestWorld world(launch);
    world.Run(0.3s);
    EXPECT_EQ(world.The<LaunchScreen>().phase, Phase::Loading);
    EXPECT_NE(world.State().find("Setting up the board"), std::string::npos);
    world.Run(0.7s);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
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

TEST(LaunchScreen, BeginsAnewWithNewerFiles) {
    for (const bool skips : {false, true}) {
        TestWorld world(launch);
        std::function<void(int code)> end;
        Service<ResourceVersion>().findNewer = [&](const auto& done, const ResourceVersion::Progress& progress) {
            end = done;
            progress(0.5f);
        };
        GameRoot::get_Instance().challengeStep = 7;  // only this game knows
        LaunchScreen& screen = world.The<LaunchScreen>();
        world.Run(9.9s);
        EXPECT_EQ(screen.phase, Phase::Checking);
        EXPECT_NEAR(screen.progress, 0.5f, 0.05f);
        EXPECT_FALSE(screen.canSkip);
        world.Run(0.3s);
        EXPECT_TRUE(screen.canSkip);
        if (skips) world.Click(*Scene::Find("Skip")->Get<Button>());
        EXPECT_EQ(Service<ResourceVersion>().isCancelled, skips);
        end(ResourceVersion::updated);
        EXPECT_EQ(GameRoot::get_Instance().challengeStep, 7);
        world.Run(skips ? 0.04s : 0.4s);
        EXPECT_EQ(GameRoot::get_Instance().challengeStep, 0);
        world.Run(1s);
        EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
    }
}

TEST(LaunchScreen, OffersADownload) {
    TestWorld world(launch);
    world.Run(0.2s);
    LaunchScreen& screen = world.The<LaunchScreen>();
    bool hasNetwork = false;
    Service<ResourceVersion>().fetch = [&](const auto&, const auto&, const auto& done, const auto& progress) {
        progress(3 << 20, 4 << 20, 0.75f);
        world.Run(0.02s);
        EXPECT_NE(world.State().find("3 of 4 MB · 75 %"), std::string::npos);
        done(hasNetwork);
    };
    screen.ShowDownloadOffer();
    world.Run(5s);
    EXPECT_EQ(Service<Scene>().current, launch) << "it waits for the player";
    world.Click(*PanelManager::Top<MessagePopup>()->okButton);
    EXPECT_EQ(screen.phase, Phase::Failed);
    hasNetwork = true;
    world.Run(0.02s);
    world.Click(*Scene::Find("Again")->Get<Button>());
    const Ref<MessagePopup> prompt = PanelManager::Top<MessagePopup>();
    world.Click(*prompt->okButton);
    EXPECT_EQ(PanelManager::Top<MessagePopup>(), prompt);
    world.Click(*prompt->cancelButton);
    world.Run(1s);
    EXPECT_EQ(Service<Scene>().current, "scenes/home.json");
}
