#include "framework/platform/places.h"
#include "framework/core/kit.h"
#include "framework/platform/player_folder.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

namespace Brindlekit {

Places::Places() : home(TheKit().options.home) {
    if (const char* folder = std::getenv("HOME"); folder && home.empty()) home = folder;
}

// A space in a name is written as \040.
static std::string Unescape(const std::string& word) {
    std::string text;
    for (std::size_t at = 0; at < word.size(); ++at)
        if (word[at] == '\\' && at + 3 < word.size()) {
            text += static_cast<char>(std::strtol(word.substr(at + 1, 3).c_str(), nullptr, 8));
            at += 3;
        } else text += word[at];
    return text;
}

// Disks that come and go.
static std::vector<std::string> DisksIn(const std::string& mounts) {
    std::vector<std::string> disks;
    std::ifstream lines(mounts);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string device, folder;
        words >> device >> folder;
        for (const char* usual : {"/media/", "/run/media/", "/mnt/"})
            if (folder.starts_with(usual)) disks.push_back(Unescape(folder));
    }
    return disks;
}

static std::vector<fs::path> FoldersIn(const fs::path& home) {
    std::vector<fs::path> folders;
    std::error_code failed;  // then there are none
    for (const fs::directory_entry& each : fs::directory_iterator(home, failed))
        if (each.is_directory(failed) && !each.path().filename().string().starts_with('.')) folders.push_back(each);
    std::ranges::sort(folders);
    return folders;
}

std::vector<Place> Places::Find(const std::string& name) const {
    std::vector<Place> places;
    const auto add = [&](Place::Kind kind, const fs::path& in) {
        const std::string path = in / name;
        const PlayerFolder::Player owner = PlayerFolder(path, "", "").Owner();
        const bool isThere = !owner.id.empty();
        if (isThere || access(in.c_str(), W_OK) == 0)
            places.push_back({kind, path, in.filename(), isThere, owner.name});
    };
    if (!home.empty()) {
        add(Place::Kind::Home, home);
        for (const fs::path& each : FoldersIn(home))
            if (each.filename() != name) add(Place::Kind::Folder, each);
    }
    for (const std::string& each : DisksIn(mounts)) add(Place::Kind::Disk, each);
    std::ranges::stable_partition(places, &Place::isThere);
    return places;
}

}
