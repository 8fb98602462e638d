#include "app/simple_player.h"
#include "bench/milliseconds.h"
#include "engine/frame.h"
#include "engine/picture/drawing.h"
#include "engine/picture/pictures.h"
#include "game/combat/hero/player_controller.h"
#include "game/level/names.h"
#include "game/save/save_store.h"
#include "game/screens/gallery.h"

#include <epoxy/gl.h>
#include <fmt/core.h>

// What it costs to play, and to look at something without touching it: each page of home, and each panel of the gallery.
// Names choose some of them: build/release/rest play home Gift 'AccountSync 2'

static constexpr int second = 60;  // frames
static constexpr auto play = "play", home = "home";

static int PassSeconds(int seconds, SimplePlayer* player = nullptr) {
    int drawn = 0;
    for (int i = 0; i < seconds * second; ++i) {
        if (player) player->Step(1.0f / second);
        RunFrame(1.0f / second);
        drawn += Service<Drawing>().DrawNews();
        glFinish();
    }
    return drawn;
}

// After some seconds, in which whatever greets the player has come to rest.
static void Measure(const std::string& name, int seconds = 2, SimplePlayer* player = nullptr) {
    PassSeconds(10, player);
    const double start = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
    const int drawn = PassSeconds(seconds, player);
    const double work = (Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - start) / 1000 / seconds;
    fmt::print("{:28} {:5.2f} of a core, {:3} pictures a second\n", name, work, drawn / seconds);
}

static void MeasurePlay() {
    Stage stage({.asset = "scenes/run.json", .picture = {720, 1280}});
    stage.Run(std::chrono::seconds(1));
    Hero().stats.maxHpBase = 1e6;
    Hero().RefreshHp();
    SimplePlayer player;
    Measure(play, 60, &player);
}

static void MeasurePages() {
    Stage stage({.picture = {720, 1280}});
    SaveStore::Save("first_run_begun", true);  // a new player would begin to play
    Service<Scene>().Load(Scenes::home);
    while (PreparePictures() < 1) {
    }
    for (PassSeconds(5); PanelManager::Top(); PassSeconds(1)) BasePanel::CloseTop();
    for (int page = 0; page < 5; ++page) {
        stage.Play(fmt::format("tap {} 60", 72 + 144 * page));
        Measure(fmt::format("page {}", page));
    }
}

static void MeasurePanel(const std::string& name) {
    Stage stage({.asset = "scenes/gallery.json", .picture = {720, 1280}});
    OpenExample(name);
    Measure(name);
}

static std::vector<std::string> Everything() {
    const Stage stage({});
    std::vector<std::string> names = AllExamples();
    names.insert(names.begin(), {play, home});
    return names;
}

int main(int count, char** arguments) {
    const std::vector<std::string> chosen(arguments + 1, arguments + count);
    for (const std::string& name : chosen.empty() ? Everything() : chosen) {
        if (name == play) MeasurePlay();
        else if (name == home) MeasurePages();
        else MeasurePanel(name);
    }
}
