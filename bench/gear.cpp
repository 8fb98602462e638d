#include "app/stage.h"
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

static double Frame() {
    const auto start = std::chrono::steady_clock::now();
    RunFrame(1 / 60.0f);
    Service<Drawing>().Draw();
    glFinish();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

int main() {
    Stage stage({.asset = "scenes/gear.json", .picture = {720, 1280}});
    stage.Play("gear 500; run 0.5");
    for (const auto& view : Scene::Find("GearViews")->Children()) {
        view->SetActive(true);
        stage.Play("run 0.5");
        stage.Picture();  // takes all photographs
        ScrollView& list = *view->FindBelow("Pieces")->Get<ScrollView>();
        std::vector<double> times;
        for (float offset = 0; offset < list.Room().y; offset += 60) {
            list.SetOffset({0, offset});
            times.push_back(Frame());
        }
        std::sort(times.begin(), times.end());
        EventBus::Send(Events::equipmentChanged);
        const double change = Frame();
        if (!times.empty())
            fmt::print("{}: {:.1f} ms (median), {:.1f} ms (one in a hundred), {:.1f} ms with a change\n", view->name,
                       times[times.size() / 2], times[times.size() * 99 / 100], change);
        view->SetActive(false);
    }
}
