#include "game/save/save_store.h"
#include "engine/system/files.h"
#include "game/save/disk_writer.h"
#include "game/save/save_files.h"
#include "game/save/save_step.h"
#include "game/save/scramble.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <ranges>

namespace fs = std::filesystem;

SaveStore::Lock::Lock(const std::string& path) : path(path), file(-1) {
    std::error_code failed;
    fs::create_directories(fs::path(path).parent_path(), failed);
    if (!failed) file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file < 0 && errno == EROFS && (file = open(path.c_str(), O_RDONLY | O_CLOEXEC)) < 0) errno = EROFS;
    if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0) return;
    const std::error_code error = failed ? failed : std::error_code(errno, std::generic_category());
    if (file >= 0) close(std::exchange(file, -1));
    if (IsFullOrReadOnly(error)) return;
    if (error == std::errc::operation_would_block) throw InUse("The game is running already.");
    throw std::system_error(error, path);
}

SaveStore::Lock::~Lock() {
    if (file >= 0) close(file);
}

bool SaveStore::Lock::IsInPlace() const { return file >= 0 && IsStill(path, file); }

// On a full or read-only disk there may be none until WriteUnsaved succeeds.
template <class Lock>
static void Take(std::optional<Lock>& lock, const std::string& path) {
    if (!lock) lock.emplace(path);
    if (!lock->IsInPlace()) lock.reset();
}

SaveStore::Incomplete::Incomplete(std::size_t missing, std::size_t all)
    : runtime_error(fmt::format("{} of the {} files of the saved game are missing or can't be read.", missing, all)),
      missing(missing),
      all(all) {}

SaveStore::SaveStore(std::string directory, bool withoutMissing)
    : dataDirectory(std::move(directory)),
      disk(OpenFolder(dataDirectory)) {
    Take(lock, dataDirectory + ".lock");
    Take(mark, dataDirectory + lockName);
    ReadAll();
    if (!missing.empty() && !withoutMissing) throw Incomplete(missing.size(), missing.size() + values.size());
    if (!missing.empty()) indexDirty = true;
    unsaved.merge(missing);  // what is left of their files goes
    KeepReplaced();
}

SaveStore::~SaveStore() = default;

// Where an older game's save takes the place of one of ours, that one is kept.
void SaveStore::KeepReplaced() {
    ArchivedFiles ours;
    std::set<std::string> keys;
    bool isCertain = false;  // some names can be read either way
    for (const std::string& name : outdated) {
        if (HasRefused(name)) continue;
        const auto bytes = ReadVersions(name, &FromFile);
        if (!bytes) continue;
        ours[name] = ToFile(*bytes);
        keys.insert(KeyForFileName(name));
        isCertain |= HasRefused(KeyForArchivedName(name));
    }
    if (!isCertain) return;
    ours[indexName] = JoinKeys(keys);
    disk->replaced = std::move(ours);
}

void SaveStore::Close() {
    SaveStore& store = Service<SaveStore>();
    FlushIndex();
    Protect();
    store.disk->Finish();
    store.mark.reset();
    store.lock.reset();
}

bool SaveStore::HasFolder() {
    if (isReplaced || !mark || mark->IsInPlace()) return true;
    unsaved = {};
    indexDirty = false;
    LoseFolder();
    return false;
}

void SaveStore::LoseFolder() {
    trouble = Trouble::FolderIsGone;
    WaitForNextStart();
    onLoss.Send();
}

bool SaveStore::WriteBytes(const std::string& key, std::string_view bytes) {
    SaveStore& store = Service<SaveStore>();
    if (!store.savingEnabled || store.isProtected) return false;
    if (!IsKey(key)) throw std::invalid_argument(fmt::format("\"{}\" can be no key of the save", key));

    store.indexDirty |= store.values.insert_or_assign(key, std::string(bytes)).second;
    store.unsaved.insert(key);
    if (readListener) readListener(key);  // whoever writes or deletes it knows it, too
    return SaveStep::IsOpen() || store.WriteUnsaved();
}

static bool IsFull(const std::exception& error) {
    const auto* system = dynamic_cast<const std::system_error*>(&error);
    return system && IsFullOrReadOnly(system->code()) && system->code() != std::errc::read_only_file_system;
}

// As one step, so after a failure all that follows waits with the rest until there is room.
bool SaveStore::WriteUnsaved() {
    if (isProtected || !HasFolder()) return false;
    if (unsaved.empty()) return true;
    ArchivedFiles files;
    for (const std::string& name : outdated) files[name] = "";
    for (const std::string& key : unsaved) {
        const auto value = values.find(key);
        files[FileNameForKey(key)] = value == values.end() ? "" : ToFile(value->second);
    }
    if (indexDirty) files[indexName] = files[backupIndexName] = IndexText();
    try {
        if (!lock) Take(lock, dataDirectory + ".lock");
        disk->Write(files);
        if (!mark) Take(mark, dataDirectory + lockName);
    } catch (const std::exception& error) {
        const Trouble now = IsFull(error) ? Trouble::DiskIsFull : Trouble::DiskFails;
        if (std::exchange(trouble, now) != Trouble::None) return false;
        LogMistake(nullptr, "save", error);
        onFailure.Send();
        return false;
    }
    unsaved.clear();
    outdated.clear();
    indexDirty = false;
    trouble = Trouble::None;
    return true;
}

std::optional<std::string> SaveStore::ReadBytes(const std::string& key) {
    if (readListener) readListener(key);
    const SavedValues& values = Service<SaveStore>().values;
    const auto value = values.find(key);
    return value == values.end() || value->second.empty() ? std::nullopt : std::optional(value->second);
}

std::set<std::string> SaveStore::GetKeys() {
    const auto keys = std::views::keys(Service<SaveStore>().values);
    return {keys.begin(), keys.end()};
}

std::vector<std::string> SaveStore::GetKeysFrom(const std::string& start) {
    const SavedValues& values = Service<SaveStore>().values;
    std::vector<std::string> keys;
    for (auto value = values.lower_bound(start); value != values.end() && value->first.starts_with(start); ++value)
        keys.push_back(value->first);
    return keys;
}

void SaveStore::Delete(const std::string& key) {
    SaveStore& store = Service<SaveStore>();
    if (readListener) readListener(key);
    if (store.isProtected || (store.isReplaced && !store.savingEnabled) || store.values.erase(key) == 0) return;
    store.indexDirty = true;
    store.unsaved.insert(key);
    if (!SaveStep::IsOpen()) store.WriteUnsaved();
}

std::string SaveStore::IndexText() const {
    std::set<std::string> keys = missing;
    for (const auto& [key, bytes] : values) keys.insert(key);
    return JoinKeys(keys);
}

void SaveStore::FlushIndex() { Service<SaveStore>().WriteUnsaved(); }

void SaveStore::LoadIndex() {
    FlushIndex();
    Service<SaveStore>().ReadAll();
}

// A program that keeps folders alike on several computers leaves "coins (conflicted copy)" or "coins.sync-conflict-2027".
static bool IsConflictCopy(const std::string& name, const std::set<std::string>& all) {
    const std::size_t end = name.find_first_of(" .(");
    return end != std::string::npos && all.contains(name.substr(0, end));
}

// By an older game: nearly all names that it gave have a character that some disks refuse. Where it was started since, as a
// player without any save, its few files lie among ours, and don't count.
static bool AreOld(const std::set<std::string>& names, std::size_t all) {
    return 2 * static_cast<std::size_t>(std::ranges::count_if(names, HasRefused)) > all;
}

static std::optional<std::string> TextOf(const std::string& content) {
    return content.empty() ? std::nullopt : std::optional(content);
}

std::optional<std::string> SaveStore::ReadVersions(
    const std::string& name, std::optional<std::string> (*read)(const std::string& content)) const {
    if (const auto waiting = disk->FindWaiting(name)) return read(*waiting);
    std::optional<std::string> found;
    for (const char* version : DiskWriter::versions) {
        if (found) break;
        const std::string key = HasRefused(name) ? KeyForArchivedName(name) : KeyForFileName(name);
        Guard(nullptr, "save " + (name.starts_with('.') ? name : key), [&] {
            const auto file = ReadFile(dataDirectory + '/' + name + version);
            if (file && !file->empty() && !(found = read(*file))) ThrowBadData("the file is damaged");
        });
    }
    return found;
}

void SaveStore::ReadAll() {
    const std::set<std::string> names = disk->Names();
    const std::string list = ReadVersions(indexName, &TextOf).value_or("");
    std::set<std::string> listed;  // files, as an older game calls them
    for (const std::string& key : KeysIn(list))
        if (const std::string name = ArchivedNameForKey(key); names.contains(name)) listed.insert(name);
    // Or an older save was copied over this one, and brought its list along.
    const bool areOld = AreOld(names, names.size()) || AreOld(listed, 1 + std::ranges::count(list, keySeparator));
    SavedValues found;
    for (const std::string& name : names) {
        const std::string key = areOld ? KeyForArchivedName(name) : KeyForFileName(name);
        std::error_code failed;  // then it isn't
        const bool isFolder = fs::is_directory(dataDirectory + '/' + name, failed);
        if (areOld && !isFolder && !name.starts_with('.')) outdated.insert(name);
        if (!IsKey(key) || IsConflictCopy(name, names)) continue;
        auto bytes = ReadVersions(name, &FromFile);
        if (!bytes && areOld && fs::file_size(fs::path(dataDirectory) / name, failed) == 0)
            bytes = "";  // so they wrote what is empty in an import
        if (!bytes) continue;
        found[key] = *bytes;
    }
    for (const std::string& key : unsaved)
        if (const auto value = values.find(key); value != values.end()) found.insert_or_assign(key, value->second);
        else found.erase(key);
    values = std::move(found);
    if (areOld) {  // all is written anew
        for (const auto& [key, bytes] : values) unsaved.insert(key);
        indexDirty = true;
    }
    FindMissing(names, areOld);
}

void SaveStore::FindMissing(const std::set<std::string>& names, bool areOld) {
    missing.clear();
    std::optional<std::set<std::string>> listed;  // in both lists: one may be damaged, or an older version
    for (const char* index : {indexName, backupIndexName}) {
        const auto found = ReadVersions(index, &TextOf);
        if (!found) continue;
        const std::set<std::string> keys = KeysIn(*found);
        if (listed) std::erase_if(*listed, [&](const std::string& key) { return !keys.contains(key); });
        else listed = keys;
    }
    for (const std::string& key : listed.value_or(std::set<std::string>())) {
        if (values.contains(key) || unsaved.contains(key)) continue;  // the latter is deleted
        // An older game that was started since lists its own files, and ours as it reads their names.
        if (areOld || !names.contains(ArchivedNameForKey(key))) missing.insert(key);
        else indexDirty = true;
    }
}
