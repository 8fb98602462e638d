#include "app/stage.h"
#include "bench/milliseconds.h"
#include "engine/frame.h"
#include "engine/picture/drawing.h"
#include "engine/ui/controls.h"
#include "game/framework/event_bus.h"
#include "game/progress/names.h"

#include <epoxy/gl.h>
#include <fmt/core.h>

#include <algorithm>

// What a frame costs on this machine while the player scrolls through 500 pieces of gear in each view that lists them,
// and while he changes one of them there.

namespace {
struct Cost {      // in milliseconds
    double game;   // work of the game, without the picture
    double whole;  // until the picture is there
};
}

static Cost Frame() {
    const double start = Milliseconds(CLOCK_MONOTONIC), work = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
    RunFrame(1 / 60.0f);
    const double game = Milliseconds(CLOCK_THREAD_CPUTIME_ID) - work;
    Service<Drawing>().Draw();
    glFinish();
    return {game, Milliseconds(CLOCK_MONOTONIC) - start};
}

static double Median(std::vector<Cost>& costs, double Cost::*what) {
    std::ranges::sort(costs, {}, what);
    return costs[costs.size() / 2].*what;
}

int main() {
    Stage stage({.asset = "scenes/gear.json", .picture = {720, 1280}});
    stage.Play("gear 500; run 0.5");
    for (const auto& view : Scene::Find("GearViews")->Children()) {
        view->SetActive(true);
        stage.Play("run 0.5");
        stage.Picture();  // takes all photographs
        ScrollView& list = *view->FindBelow("Pieces")->Get<ScrollView>();
        std::vector<Cost> scrolling, changes;
        for (int i = 0; i < 200; ++i) {
            list.SetOffset({0, static_cast<float>(60 * i % static_cast<int>(list.Room().y + 1))});
            scrolling.push_back(Frame());
            EventBus::Send(Events::equipmentChanged);
            changes.push_back(Frame());
        }
        const double best = std::ranges::min(scrolling, {}, &Cost::whole).whole;
        fmt::print(
            "{}: {:.2f} ms of the game's work, {:.2f} ms with a change; a frame takes {:.1f} ms, at best {:.1f}\n",
            view->name, Median(scrolling, &Cost::game), Median(changes, &Cost::game), Median(scrolling, &Cost::whole),
            best);
        view->SetActive(false);
    }
}
