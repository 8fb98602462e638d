#include "app/stage.h"
#include "bench/milliseconds.h"
#include "engine/picture/drawing.h"
#include "engine/ui/ui.h"

#include <epoxy/gl.h>
#include <fmt/core.h>

#include <algorithm>

// What it costs to draw: the battle scene, and texts and icons that nobody has seen before. With a file name, also saves
// the picture.

namespace {
struct Cost {  // in milliseconds
    double time;
    double work;  // of all threads: a software renderer has many
};
}

static Cost Draw() {
    const double time = Milliseconds(CLOCK_MONOTONIC), work = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
    Service<Drawing>().Draw();
    glFinish();
    return {Milliseconds(CLOCK_MONOTONIC) - time, Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - work};
}

// The best of many: other programs only make it slower.
static Cost Usual() {
    Cost best = Draw();
    for (int i = 0; i < 300; ++i) {
        const Cost cost = Draw();
        best = {std::min(best.time, cost.time), std::min(best.work, cost.work)};
    }
    return best;
}

template <class T>
static void MeasureNew(GameObject& canvas, const char* what, std::string T::*member, const std::string& value) {
    canvas.AddChild(what).Add<T>().*member = value;
    const double first = Draw().work;
    fmt::print("{}: {:.2f} ms of work when new\n", what, first - Draw().work);
}

int main(int count, char** arguments) {
    Stage stage({.asset = "scenes/battle.json", .picture = {720, 1280}});
    fmt::print("with all photographs: {:.0f} ms\n", Draw().time);
    const Cost usual = Usual();
    fmt::print("a frame: {:.2f} ms, {:.2f} ms of work\n", usual.time, usual.work);
    if (count > 1) SavePng(arguments[1], stage.Picture());

    GameObject& canvas = stage.Root().AddChild("Canvas");
    canvas.Add<Canvas>();
    MeasureNew(canvas, "an icon", &Image::sprite, "icons/acorn");
    MeasureNew(canvas, "another icon", &Image::sprite, "icons/crab");
    std::string letters;
    for (int i = 0; i < 100; ++i)
        letters += {'\xE5', static_cast<char>(0x80 + i / 50), static_cast<char>(0x80 + i % 50)};
    MeasureNew(canvas, "100 Chinese letters", &Text::text, letters);
}
