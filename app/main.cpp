#include "app/play.h"
#include "app/server_settings.h"
#include "engine/base/log.h"
#include "engine/system/window.h"
#include "game/level/names.h"
#include "game/screens/unsaved_notice.h"

#include <fmt/format.h>

#include <cstdio>
#include <filesystem>

namespace fs = std::filesystem;

// To take it anew: tools/stage --size=128x128 scenes/icon.json 'picture assets/icon.png'
constexpr auto icon = "assets/icon.png";

// Assets, music and pictures lie above the program, wherever it is started from.
static void FindTheGame() {
    std::error_code unknown;
    for (fs::path folder = fs::read_symlink("/proc/self/exe", unknown); folder.has_relative_path();) {
        folder = folder.parent_path();
        if (fs::exists(folder / "assets")) return fs::current_path(folder);
    }
}

constexpr auto usage = R"(lumbrook [--server=ADDRESS] [--seconds=N] [SCENE]

  --server=ADDRESS  a server on this machine stands in for all others; tools/server is one
  --seconds=N       runs so long without a display, as fast as it can, and fails when anything is logged
  SCENE             begins with this one, such as scenes/designer.json
)";

namespace {
struct Orders {
    bool wantsHelp = false;
    float seconds = 0;
    std::string scene = Scenes::launch;
    std::string servers;  // in the place of the real ones
};
}

// Throws when they can't be carried out.
static Orders ReadOrders(const std::vector<std::string>& words) {
    Orders orders;
    for (const std::string& each : words) {
        if (each == "--help" || each == "-h") orders.wantsHelp = true;
        else if (each.starts_with("--server="))
            orders.servers = ServerSettings::StandIn(each.substr(each.find('=') + 1));
        else if (std::sscanf(each.c_str(), "--seconds=%f", &orders.seconds) == 1) continue;
        else if (each.starts_with("scenes/") && fs::is_regular_file("assets/" + each)) orders.scene = each;
        else throw std::runtime_error((each.starts_with('-') ? "there is no option " : "there is no scene ") + each);
    }
    return orders;
}

static int Start(const Orders& orders) {
    bool mistakes = false;
    if (orders.seconds > 0) logListener = [&](const std::string&) { mistakes = true; };
    try {
        ServerSettings::all = orders.servers.empty() ? ServerSettings::ReadReal() : orders.servers;
        Window window({.visible = orders.seconds == 0, .icon = icon});
        window.mayClose = &UnsavedNotice::MayClose;
        return !PlayAll(window, orders.scene, orders.seconds) || mistakes;
    } catch (const std::exception& reason) {
        const std::string text = Explain(reason);
        if (orders.seconds == 0) Window::ShowMistake(text);
        return 1;
    }
}

int main(int count, char** arguments) {
    try {
        FindTheGame();
        const Orders orders = ReadOrders({arguments + 1, arguments + count});
        if (!orders.wantsHelp) return Start(orders);
        std::fputs(usage, stdout);
        return 0;
    } catch (const std::exception& reason) {
        std::fputs(fmt::format("{}\n\n{}", reason.what(), usage).c_str(), stderr);
        return 2;
    }
}
