#include "app/stage.h"
#include "engine/picture/drawing.h"

#include <epoxy/gl.h>
#include <fmt/core.h>

#include <algorithm>

// What it costs to draw the battle scene. With a file name, also saves the picture.

static double Milliseconds(Drawing& drawing) {
    const auto start = std::chrono::steady_clock::now();
    drawing.Draw();
    glFinish();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

int main(int count, char** arguments) {
    Stage stage({.asset = "scenes/battle.json", .picture = {720, 1280}});
    Drawing& drawing = Service<Drawing>();
    fmt::print("with all photographs: {:.0f} ms\n", Milliseconds(drawing));
    std::vector<double> times;
    for (int i = 0; i < 200; ++i) times.push_back(Milliseconds(drawing));
    std::sort(times.begin(), times.end());
    fmt::print("a frame: {:.2f} ms (median), {:.2f} ms (best)\n", times[100], times[0]);
    if (count > 1) SavePng(arguments[1], drawing.frame->Read());
}
