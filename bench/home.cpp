#include "app/stage.h"
#include "bench/milliseconds.h"
#include "engine/frame.h"
#include "engine/picture/drawing.h"
#include "engine/picture/pictures.h"
#include "engine/picture/room.h"
#include "engine/scene/scene.h"
#include "engine/system/input.h"
#include "game/level/names.h"
#include "game/save/save_store.h"
#include "game/ui/panel_manager.h"

#include <epoxy/gl.h>
#include <fmt/core.h>

#include <algorithm>

// How soon does a new player play, and does home keep 60 frames a second? The player opens all pages and leafs through the
// chapters, twice: the first time nobody has seen any of them.

namespace {
struct Frame {
    double time, work;  // milliseconds, and those of all threads together
};
}

static Frame RunOne() {
    const double time = Milliseconds(CLOCK_MONOTONIC), work = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
    RunFrame(1 / 60.0f);
    Service<Drawing>().Draw();
    glFinish();
    return {Milliseconds(CLOCK_MONOTONIC) - time, Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - work};
}

static void Swipe(std::vector<Frame>& frames, float from, float to, float height) {
    for (int i = 0; i <= 10; ++i) {
        Service<Input>().Touch({from + (to - from) * static_cast<float>(i) / 10, height}, true);
        frames.push_back(RunOne());
    }
    Service<Input>().Touch({to, height}, false);
    for (int i = 0; i < 40; ++i) frames.push_back(RunOne());
}

static void OpenPage(std::vector<Frame>& frames, int page) {
    const float tab = 72 + 144 * static_cast<float>(page);
    Swipe(frames, tab, tab, 60);
}

static void Report(const char* what, std::vector<Frame>& frames) {
    const auto slow = std::ranges::count_if(frames, [](const Frame& each) { return each.time > 1000 / 60.0; });
    const auto share = [&](double part, double Frame::*value) {
        std::ranges::sort(frames, {}, value);
        return frames[static_cast<std::size_t>(part * static_cast<double>(frames.size() - 1))].*value;
    };
    fmt::print("{}: {} of {} frames took too long; usual {:.1f} ms (work {:.1f}), worst {:.1f} ms (work {:.1f})\n",
               what, slow, frames.size(), share(0.5, &Frame::time), share(0.5, &Frame::work), share(1, &Frame::time),
               share(1, &Frame::work));
}

// From the start of the program to the first room of a new player. What the build has not photographed, and the user's
// cache does not have, costs more.
static void BeginToPlay() {
    Stage stage({.asset = "scenes/launch.json", .picture = {720, 1280}});
    Service<Drawing>().photographs = 0;  // as players have it
    std::vector<Frame> frames;
    while (!Scene::Find<Room>()) frames.push_back(RunOne());
    frames.push_back(RunOne());
    fmt::print("the first room is there after {:.1f} s of work\n", Milliseconds(CLOCK_PROCESS_CPUTIME_ID) / 1000);
    Report("on the way there", frames);
    frames.clear();
    for (int i = 0; i < 900; ++i) frames.push_back(RunOne());
    Report("the first room", frames);
}

int main() {
    BeginToPlay();
    Stage stage({.picture = {720, 1280}});
    SaveStore::Save("first_run_begun", true);  // a new player would begin to play
    Service<Scene>().Load(Scenes::home);
    Service<Drawing>().photographs = 0;  // as players have it
    while (PreparePictures() < 1) {
    }
    for (int i = 0; i < 600; ++i) {
        RunOne();
        if (PanelManager::Top()) BasePanel::CloseTop();
    }
    for (const char* what : {"for the first time", "again"}) {
        std::vector<Frame> pages, chapters;
        for (const int page : {1, 0, 1, 2, 3, 4, 0, 4, 2}) OpenPage(pages, page);
        for (int i = 0; i < 7; ++i) Swipe(chapters, 600, 100, 800);
        for (int i = 0; i < 7; ++i) Swipe(chapters, 100, 600, 800);
        Report(fmt::format("pages {}", what).c_str(), pages);
        Report(fmt::format("chapters {}", what).c_str(), chapters);
    }
}
