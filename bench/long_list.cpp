#include "app/stage.h"
#include "bench/milliseconds.h"
#include "engine/base/assets.h"
#include "engine/frame.h"
#include "engine/picture/drawing.h"
#include "engine/scene/prefab.h"
#include "game/ui/widgets/loop_scroll_list.h"

#include <epoxy/gl.h>
#include <fmt/core.h>

#include <algorithm>

// What a frame costs while a list of 500 cells flies past, drawn by this machine. With a file name, also saves a picture.

namespace {
struct Task {
    int number = 0;
};

class Tasks : public Screen {
public:
    std::vector<Task> tasks;
};
}

constexpr auto page = R"({
    "from": "prefabs/ui/long_list.json", "RectTransform": { "sizeDelta": [720, 1100] },
    "LoopScrollList": { "of": "tasks", "spacing": 12, "cell": {
        "from": "prefabs/ui/task_row.json",
        "children": { "Name": { "Shows": { "with": ["number"] } }, "Points/Count": { "Shows": { "with": ["number"] } } }
    } }
})";

int main(int count, char** arguments) {
    Types types;
    types.Add<Task>().Fields<&Task::number>();
    types.Add<Tasks>().Fields<&Tasks::tasks>();
    Stage stage({.asset = "scenes/gallery.json", .picture = {720, 1280}});
    auto& tasks = Scene::Find<Canvas>()->gameObject.AddChild("Tasks").Add<Tasks>();
    for (int i = 0; i < 500; ++i) tasks.tasks.push_back({i});
    Service<Assets>().Add("page", page);
    ScrollView& view = *Spawn("page", tasks.gameObject).Get<ScrollView>();
    stage.Run(std::chrono::duration<double>(0.1));
    stage.Picture();  // takes all photographs

    std::vector<double> times;
    for (float offset = 0; offset < view.Room().y; offset += 150) {
        times.push_back(MillisecondsOf([&] {
            view.SetOffset({0, offset});
            RunFrame(1 / 60.0f);
            Service<Drawing>().Draw();
            glFinish();
        }));
    }
    std::sort(times.begin(), times.end());
    fmt::print("a frame: {:.2f} ms (median), {:.2f} ms (one in a hundred)\n", times[times.size() / 2],
               times[times.size() * 99 / 100]);
    if (count > 1) SavePng(arguments[1], stage.Picture());
}
