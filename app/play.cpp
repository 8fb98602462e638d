#include "app/play.h"
#include "app/simple_player.h"
#include "app/start_up.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/picture/drawing.h"
#include "engine/scene/scene.h"
#include "engine/side_world.h"
#include "engine/system/developer_layer.h"
#include "engine/system/files.h"
#include "engine/system/input.h"
#include "engine/system/window.h"
#include "framework/brindlekit.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/run/game_root.h"
#include "game/save/save_folder.h"
#include "game/save/save_store.h"
#include "game/screens/developer/debug_panel.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"

#include <fmt/format.h>
#include <time.h>

#include <cstdio>
#include <filesystem>
#include <random>
#include <thread>

namespace fs = std::filesystem;

static double Seconds(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

// Returns whether there is anything new to be seen. A panel at rest costs nothing while somebody reads it.
static bool Draw(const Window& window) {
    Drawing& drawing = Service<Drawing>();
    drawing.frame.size = window.Size();
    drawing.keepsFrame = window.KeepsFrame();
    if (Service<GameRoot>().debugMode) drawing.Forget();  // the developers' window lies over it
    return drawing.DrawNews();
}

// With the developers' keys, F11 lets the simple player take over.
static void PlayByItself(float seconds) {
    SimplePlayer& player = OnDemand<SimplePlayer>();
    player.isOn ^= Service<GameRoot>().debugMode && Input::WentDown("F11");
    if (player.isOn && !SideWorld::IsOpen()) player.Step(seconds);  // the game behind a show stands still
}

static bool isSceneNew = false;

static void ShowDeveloperWindow() {
    if (!Service<GameRoot>().debugMode) return;
    Guard(nullptr, "developer window", [] { Service<DeveloperLayer>().Draw([] { OnDemand<DebugPanel>().Draw(); }); });
}

static void Frame(Window& window, double seconds) {
    window.PassEvents();
    PlayByItself(static_cast<float>(seconds));
    const bool isSeen = !Service<Drawing>().isPreparing;  // else the game waits, so that the player misses nothing
    Game::Frame(isSeen ? static_cast<float>(seconds) : 0);
    if (std::exchange(isSceneNew, false)) Game::Frame(0);  // so that its first picture shows it whole
    bool isNew = true;
    Guard(nullptr, "drawing", [&] { isNew = Draw(window); });
    if (!isNew) return;
    ShowDeveloperWindow();
    window.Show();
}

static bool IsOver() { return Service<Application>().quitting || Service<Application>().restarting; }

static void Play(Window& window) {
    double last = Service<Clock>().sinceBoot;
    while (!IsOver()) {
        // Show waits for the display. Where it does not, we wait: a little less than a frame, so that the two never add up.
        const double early = last + 0.98 * window.FrameSeconds() - Seconds(CLOCK_BOOTTIME);
        std::this_thread::sleep_for(std::chrono::duration<double>(early));
        const double now = Seconds(CLOCK_BOOTTIME);
        Service<Clock>().date = Seconds(CLOCK_REALTIME) - (now - last);  // the machine may have corrected it
        Frame(window, now - last);
        last = now;
    }
}

// One game, from its first scene to its end. Returns whether another one follows.
static bool PlayGame(Window& window, const std::string& scene, float seconds, bool goesOn, bool withoutMissing) {
    Clock clock;
    clock.sinceBoot = Seconds(CLOCK_BOOTTIME);
    clock.date = Seconds(CLOCK_REALTIME);
    Game game({.seed = std::random_device()(),
               .clock = clock,
               .silent = seconds > 0,
               .application = {.goesOn = goesOn},
               .withoutMissing = withoutMissing,
               .picture = window.Size(),
               .withLibrary = true});
    if (GameRoot::get_Instance().debugMode) game.services.Add<DeveloperLayer>(window);  // it ends before the window
    GameRoot::get_Instance().currentStage = GameDataManager::get_Instance().savedIntA;  // where he played last
    Service<Scene>().loaded.Add({}, [] { isSceneNew = true; });
    Service<Scene>().Load(scene);
    if (seconds == 0) Play(window);
    while (Service<Clock>().unscaledTime < seconds && !IsOver()) Frame(window, 1.0 / 60);
    SideWorld::Close();
    Service<Application>().onQuit.Send();
    if (Service<Application>().restarting) return true;
    window.Hide();
    SaveStore::Close();
    Brindlekit::Tell(Brindlekit::Moment::WillTerminate);  // a last report may take a moment
    return false;
}

// Shows a message box, in a small game of its own that leaves the player's files alone, until he has answered it.
static void ShowBox(Window& window, const std::function<void(MessagePopup& box)>& fill) {
    const TemporaryFolder folder(fs::temp_directory_path());
    GameSettings settings;
    settings.application.dataFolder = folder.path;
    settings.picture = window.Size();
    const Game game(settings);
    Service<Scene>().Load("scenes/stage.json");
    Game::Frame(0);
    fill(PanelManager::PushPanel<MessagePopup>(PanelId::Message));
    Play(window);
}

static void ShowWhyNot(Window& window, const std::exception& reason) {
    const bool runsAlready = dynamic_cast<const SaveFolder::InUse*>(&reason);
    ShowBox(window, [&](MessagePopup& box) {
        box.Show(&Application::Quit, {}, runsAlready ? Localization::Get(Texts::runsAlready) : reason.what(),
                 runsAlready ? "" : Localization::Get(Texts::cannotStart));
    });
}

// Does the player go on without the files that his save lacks?
static bool GoesOnWithout(Window& window, const SaveStore::Incomplete& save) {
    bool goesOn = false;
    const auto accept = [&] {
        goesOn = true;
        Application::Quit();
    };
    ShowBox(window, [&](MessagePopup& box) {
        box.Show(Localization::Fill(Texts::saveHasGaps, save.missing, save.all), "", {Texts::goOnWithout, accept},
                 {Texts::closeGame, &Application::Quit});
    });
    return goesOn;
}

std::string Explain(const std::exception& reason) {
    const std::string text = fmt::format("Lumbrook cannot start: {}", reason.what());
    std::fputs((text + '\n').c_str(), stderr);
    return text;
}

bool PlayAll(Window& window, const std::string& scene, float seconds) {
    bool goesOn = false, withoutMissing = false;
    while (true) {
        try {
            while (PlayGame(window, scene, seconds, goesOn, std::exchange(withoutMissing, false))) goesOn = true;
            return true;
        } catch (const SaveStore::Incomplete& save) {
            Explain(save);
            if (seconds > 0 || !GoesOnWithout(window, save)) return false;
            withoutMissing = true;
        } catch (const std::exception& reason) {
            Explain(reason);
            if (seconds == 0) ShowWhyNot(window, reason);
            return false;
        }
    }
}
