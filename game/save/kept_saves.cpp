#include "game/save/kept_saves.h"
#include "engine/base/clock.h"
#include "game/save/disk_writer.h"
#include "game/save/draft_folder.h"
#include "game/save/found_save.h"

#include <fmt/format.h>

#include <algorithm>
#include <ctime>
#include <filesystem>

namespace fs = std::filesystem;

std::vector<std::string> KeptSaves::GetNames() const {
    std::vector<std::string> names;
    std::error_code failed;  // then there are none
    for (const auto& each : fs::directory_iterator(folder, failed))
        if (each.is_directory(failed)) names.push_back(each.path().filename());
    std::ranges::sort(names);
    return names;
}

std::string KeptSaves::NewName() const {
    const auto now = static_cast<std::time_t>(OnDemand<Clock>().date);
    tm local{};
    localtime_r(&now, &local);
    char date[32];
    std::strftime(date, sizeof date, "%Y-%m-%d %H.%M.%S", &local);
    std::string name = date;
    for (int i = 2; fs::exists(folder + name); ++i) name = fmt::format("{} ({})", date, i);
    return name;
}

void KeptSaves::Add(const ArchivedFiles& save) const { Keep(NewName(), save); }

void KeptSaves::Keep(const std::string& name, const ArchivedFiles& save) const {
    const DraftFolder fresh(draft);
    fresh.Fill(save);
    fs::create_directories(folder);
    fs::rename(fresh.path, folder + name);
}

void KeptSaves::DropOldest(const std::string& latest) const {
    std::vector<std::string> others = GetNames();
    std::erase(others, latest);
    others.resize(others.size() - std::min(others.size(), most - 1));
    for (const std::string& oldest : others) {
        std::error_code ignored;  // then it stays
        fs::rename(folder + oldest, draft, ignored);
        fs::remove_all(draft, ignored);
    }
}

void KeptSaves::RenameOld() const {
    for (const std::string& each : GetNames()) Rename(each);
}

// Older games called kept saves "2027-01-01 12:30:05", and their files so that some disks refuse these, too.
void KeptSaves::Rename(const std::string& old) const {
    std::string name = old;
    std::ranges::replace(name, ':', '.');
    if (name == old) return;
    if (!fs::exists(folder + name)) {
        DiskWriter disk(folder + old);
        const FoundSave save(folder + old, disk);
        Keep(name, FilesOf(save.values, save.missing));
    }
    fs::remove_all(folder + old);
}
