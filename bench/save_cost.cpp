#include "app/start_up.h"
#include "bench/milliseconds.h"
#include "engine/system/files.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/progress/gear/equip_spec.h"
#include "game/save/save_store.h"

#include <fmt/format.h>

#include <filesystem>

// What saving costs the frame in which it happens, on a real disk, and what the heartbeat costs when nothing is due.

template <class Call>
static void Measure(const char* name, int count, const Call& call) {
    double sum = 0, slowest = 0;
    for (int i = 0; i < count; ++i) {
        const double time = 1000 * MillisecondsOf([&] { call(i); });
        sum += time;
        slowest = std::max(slowest, time);
    }
    fmt::print("{}: {:.2f} us, at worst {:.0f} us\n", name, sum / count, slowest);
}

int main() {
    AllTypes();  // the names of the saved fields
    const TemporaryFolder folder(std::filesystem::temp_directory_path());
    Services services;
    services.Add<Clock>();
    services.Add<SaveStore>(folder.path + "/save");
    PerFrameCallbacker& runner = services.Add<PerFrameCallbacker>();
    const auto key = [](int i) { return "key" + std::to_string(i % 20); };  // so many change within a second

    Measure("a number", 3000, [&](int i) { SaveStore::Save(key(i), i); });
    const std::vector<EquipSpec> gear(200, {1, 2, 3});
    Measure("200 pieces of gear", 3000, [&](int) { SaveStore::Save("gear", gear); });
    Measure("an index of 300 keys", 300, [&](int i) {
        SaveStore::Save("new" + std::to_string(i), i);
        SaveStore::FlushIndex();
    });
    runner.Tick();
    Measure("a tick with nothing due", 100000, [&](int) { runner.Tick(); });
}
