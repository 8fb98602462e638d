#include "app/stage.h"
#include "bench/milliseconds.h"
#include "engine/frame.h"
#include "engine/picture/drawing.h"
#include "engine/picture/pictures.h"
#include "game/level/names.h"
#include "game/save/save_store.h"
#include "game/screens/gallery.h"

#include <epoxy/gl.h>
#include <fmt/core.h>

// What it costs to look at something without touching it: each page of home, and each panel of the gallery. Names choose
// some of them: build/release/rest home Gift 'AccountSync 2'

static constexpr int second = 60;  // frames
static constexpr auto home = "home";

static int PassSeconds(int seconds) {
    int drawn = 0;
    for (int i = 0; i < seconds * second; ++i) {
        RunFrame(1.0f / second);
        drawn += Service<Drawing>().DrawNews();
        glFinish();
    }
    return drawn;
}

// After some seconds, in which whatever greets the player has come to rest.
static void Measure(const std::string& name) {
    PassSeconds(10);
    const double start = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
    const int drawn = PassSeconds(2);
    const double work = (Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - start) / 2000;
    fmt::print("{:28} {:5.2f} of a core, {:3} pictures a second\n", name, work, drawn / 2);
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
    names.insert(names.begin(), home);
    return names;
}

int main(int count, char** arguments) {
    const std::vector<std::string> chosen(arguments + 1, arguments + count);
    for (const std::string& name : chosen.empty() ? Everything() : chosen)
        name == home ? MeasurePages() : MeasurePanel(name);
}
