#include "app/start_up.h"
#include "engine/frame.h"
#include "engine/picture/drawing.h"
#include "engine/scene/scene.h"
#include "engine/system/window.h"

#include <epoxy/gl.h>
#include <fmt/core.h>

#include <algorithm>
#include <chrono>

// What it costs to draw the battle scene. With a file name, also saves the picture.

static double Milliseconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    glFinish();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

int main(int count, char** arguments) {
    const Window window({.visible = false});
    Game game({});
    Drawing drawing({720, 1280});
    Service<Scene>().Load("scenes/battle.json");
    RunFrame(0);
    fmt::print("first frame: {:.0f} ms\n", Milliseconds([&] { drawing.Draw(); }));
    for (int i = 0; i < 60; ++i) drawing.Draw();  // a photograph each, until all are there
    std::vector<double> times;
    for (int i = 0; i < 200; ++i) times.push_back(Milliseconds([&] { drawing.Draw(); }));
    std::sort(times.begin(), times.end());
    fmt::print("a frame: {:.2f} ms (median), {:.2f} ms (best)\n", times[100], times[0]);
    if (count > 1) SavePng(arguments[1], drawing.frame->Read());
}
