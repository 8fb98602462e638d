#include "game/save/kept_saves.h"
#include "engine/base/clock.h"
#include "engine/system/files.h"
#include "game/save/disk_writer.h"
#include "game/save/save_files.h"
#include "game/save/save_store.h"
#include "game/save/scramble.h"

#include <fmt/format.h>

#include <algorithm>
#include <ctime>
#include <filesystem>

namespace fs = std::filesystem;

namespace {
struct DraftFolder {  // empty at first, and gone in the end
    const std::string path;

    explicit DraftFolder(std::string path) : path(std::move(path)) {
        Remove();
        fs::create_directories(this->path);
    }
    ~DraftFolder() { Remove(); }
    void Remove() const {
        std::error_code ignored;
        fs::remove_all(path, ignored);
    }
};
}  // namespace

// Kept saves lie beside the folder, each whole at any moment and called by its date.
static std::string KeptBeside(const std::string& folder) { return folder + ".kept/"; }
std::string SaveStore::KeptFolder() { return KeptBeside(Service<SaveStore>().dataDirectory); }

static std::string NewName(const std::string& folder) {
    const auto now = static_cast<std::time_t>(OnDemand<Clock>().date);
    tm local{};
    localtime_r(&now, &local);
    char date[32];
    std::strftime(date, sizeof date, "%Y-%m-%d %H.%M.%S", &local);
    std::string name = date;
    for (int i = 2; fs::exists(folder + name); ++i) name = fmt::format("{} ({})", date, i);
    return name;
}

static void Fill(const DraftFolder& draft, const ArchivedFiles& files) {
    for (const auto& [name, content] : files) WriteFile(draft.path + '/' + name, content, DiskWrite::Later);
    SyncDisk(draft.path);
}

static void Keep(const std::string& folder, const std::string& name, const ArchivedFiles& files) {
    const DraftFolder draft(folder + ".new");
    Fill(draft, files);
    fs::create_directories(KeptBeside(folder));
    fs::rename(draft.path, KeptBeside(folder) + name);
}

void KeepSave(const std::string& folder, const ArchivedFiles& files) {
    Keep(folder, NewName(KeptBeside(folder)), files);
}

// The new folder is complete before it changes places with the old one.
void SaveStore::ReplaceAll(const SavedValues& all) {
    SaveStore& store = Service<SaveStore>();
    if (store.isProtected) throw std::runtime_error("a newer version of the game owns this save");
    const DraftFolder fresh(store.dataDirectory + ".new");
    ArchivedFiles files;
    std::set<std::string> keys;
    for (const auto& [key, bytes] : all) {
        files[FileNameForKey(key)] = ToFile(bytes);
        keys.insert(key);
    }
    if (!keys.empty()) files[indexName] = JoinKeys(keys);
    Fill(fresh, files);
    const std::string kept = store.ChangePlaces(fresh.path);
    std::vector<std::string> others = GetKept();
    std::erase(others, kept);
    others.resize(others.size() - std::min(others.size(), mostKept - 1));
    for (const std::string& oldest : others) {
        std::error_code ignored;  // then it stays
        fs::rename(KeptFolder() + oldest, fresh.path, ignored);
        fresh.Remove();
    }
}

static std::vector<std::string> FoldersIn(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code failed;  // then there are none
    for (const auto& each : fs::directory_iterator(folder, failed))
        if (each.is_directory(failed)) names.push_back(each.path().filename());
    std::ranges::sort(names);
    return names;
}

// Older games called kept saves "2027-01-01 12:30:05", and their files so that some disks refuse these, too.
void SaveStore::RenameKept(const std::string& folder, const std::string& old) {
    const std::string kept = KeptBeside(folder);
    std::string name = old;
    std::ranges::replace(name, ':', '.');
    if (name == old) return;
    if (!fs::exists(kept + name)) {
        const SaveStore save(kept + old, true);
        // What is missing is listed, too: the game asks when this one comes back.
        std::set<std::string> keys = save.unsaved;
        ArchivedFiles files;
        for (const auto& [key, bytes] : save.values) {
            files[FileNameForKey(key)] = ToFile(bytes);
            keys.insert(key);
        }
        files[indexName] = JoinKeys(keys);
        Keep(folder, name, files);
    }
    fs::remove_all(kept + old);
    fs::remove(kept + old + ".lock");
}

std::unique_ptr<DiskWriter> SaveStore::OpenFolder(const std::string& folder) {
    const std::string kept = KeptBeside(folder);
    EndSwap(folder, kept + NewName(kept));
    Guard(nullptr, "kept saves", [&] {
        for (const std::string& each : FoldersIn(kept)) RenameKept(folder, each);
    });
    return std::make_unique<DiskWriter>(folder);
}

std::string SaveStore::ChangePlaces(const std::string& folder) {
    FlushIndex();
    if (!unsaved.empty()) throw std::runtime_error("the disk is full");
    fs::create_directories(KeptFolder());
    const std::string name = NewName(KeptFolder()), kept = KeptFolder() + name;
    fs::rename(folder, kept);
    mark.reset();  // some network disks move no folder in which a file is open
    try {
        disk->ChangePlaces(kept);
    } catch (...) {
        if (!fs::exists(dataDirectory)) LoseFolder();  // it lies aside, and comes back then
        fs::rename(kept, folder);
        throw;
    }
    mark.emplace(dataDirectory + lockName);
    values.clear();
    missing.clear();
    indexDirty = false;
    return name;
}

std::vector<std::string> SaveStore::GetKept() { return FoldersIn(KeptFolder()); }

bool SaveStore::BringBack(const std::string& name) {
    SaveStore& store = Service<SaveStore>();
    const bool done = Guard(nullptr, "kept save", [&] { store.ChangePlaces(KeptFolder() + name); });
    if (done) store.WaitForNextStart();
    return done;
}

void SaveStore::WaitForNextStart() {
    savingEnabled = false;
    isReplaced = true;
}
