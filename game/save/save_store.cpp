#include "game/save/save_store.h"
#include "engine/system/files.h"
#include "game/save/disk_writer.h"
#include "game/save/save_archive.h"
#include "game/save/save_step.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

namespace fs = std::filesystem;

// A value's file: its length, the value, and a checksum of the value.
using Length = std::int32_t;

constexpr char separator = '|';

SaveStore::Lock::Lock(const std::string& path) : path(path) {
    fs::create_directories(fs::path(path).parent_path());
    file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0) return;
    const int error = errno;
    if (file >= 0) close(file);
    if (error == EWOULDBLOCK) throw InUse("The game is running already.");
    throw std::system_error(error, std::generic_category(), path);
}

SaveStore::Lock::~Lock() { close(file); }

bool SaveStore::Lock::IsInPlace() const { return IsStill(path, file); }

SaveStore::SaveStore(std::string directory)
    : dataDirectory(std::move(directory)),
      disk(std::make_unique<DiskWriter>(dataDirectory)) {
    mark.emplace(dataDirectory + lockName);
    FindKeys();
}

SaveStore::~SaveStore() = default;

void SaveStore::Close() {
    SaveStore& store = Service<SaveStore>();
    FlushIndex();
    Protect();
    store.disk->Finish();
    store.mark.reset();
    store.lock.reset();
}

static bool IsKey(const std::string& key) {
    return !key.empty() && key[0] != '.' && key.find_first_of(std::string_view("/|\0", 3)) == std::string::npos;
}

std::string SaveStore::ToFile(std::string_view bytes) {
    const std::string value = Scramble(bytes);
    return ToBytes(static_cast<Length>(bytes.size())) + value + ToBytes(Checksum(value));
}

std::optional<std::string> SaveStore::FromFile(const std::string& content) {
    constexpr std::size_t start = sizeof(Length), end = sizeof(std::uint32_t);
    if (content.size() < start) return {};
    if (content.size() >= start + end) {
        const std::string value = content.substr(start, content.size() - start - end);
        if (content.ends_with(ToBytes(Checksum(value)))) return Unscramble(value);
    }
    const auto length = WholeNumber<Length>(content);  // all there is to go by in the files of older games
    if (content.size() != start + std::max(length, 0)) return {};
    return Unscramble(content.substr(start));
}

bool SaveStore::HasFolder() {
    if (isReplaced || mark->IsInPlace()) return true;
    unsaved = {};
    indexDirty = false;
    WaitForNextStart();
    onLoss.Send();
    return false;
}

bool SaveStore::WriteBytes(const std::string& key, std::string_view bytes) {
    SaveStore& store = Service<SaveStore>();
    if (!store.savingEnabled || store.isProtected) return false;
    if (!IsKey(key)) throw std::invalid_argument(fmt::format("\"{}\" can be no key of the save", key));

    store.indexDirty |= store.keyIndex.insert(key).second;
    store.unsaved[key] = bytes;
    return SaveStep::IsOpen() || store.WriteUnsaved();
}

// As one step, so after a failure all that follows waits with the rest until there is room.
bool SaveStore::WriteUnsaved() {
    if (isProtected || !HasFolder()) return false;
    if (unsaved.Count() == 0) return true;
    ArchivedFiles files;
    for (const auto& [key, bytes] : unsaved) files[FileNameForKey(key)] = keyIndex.contains(key) ? ToFile(bytes) : "";
    if (indexDirty) files[indexName] = files[backupIndexName] = IndexText(keyIndex);
    try {
        disk->Write(files);
    } catch (const std::exception& error) {
        if (std::exchange(isTold, true)) return false;
        LogMistake(nullptr, "save", error);
        onFailure.Send();
        return false;
    }
    unsaved.Clear();
    indexDirty = isTold = false;
    return true;
}

std::optional<std::string> SaveStore::ReadBytes(const std::string& key) {
    if (!Has(key)) return {};
    SaveStore& store = Service<SaveStore>();
    const std::string name = FileNameForKey(key);
    std::optional<std::string> bytes;
    if (const std::string* unsaved = store.unsaved.Find(key)) bytes = *unsaved;
    else if (const auto waiting = store.disk->FindWaiting(name)) bytes = FromFile(*waiting);
    for (const char* version : DiskWriter::versions) {
        if (bytes) break;
        Guard(nullptr, "save " + key, [&] {
            const auto file = ReadFile(store.PathOf(name) + version);
            if (file && !file->empty() && !(bytes = FromFile(*file))) ThrowBadData("the file is damaged");
        });
    }
    return bytes && !bytes->empty() ? bytes : std::nullopt;
}

bool SaveStore::HasFile(const std::string& key) const {
    const std::string name = FileNameForKey(key);
    std::error_code failed;  // then it isn't
    const auto isThere = [&](const char* version) { return fs::exists(PathOf(name) + version, failed); };
    return disk->FindWaiting(name) || std::ranges::any_of(DiskWriter::versions, isThere);
}

std::vector<std::string> SaveStore::GetKeysFrom(const std::string& start) {
    std::vector<std::string> keys;
    for (auto key = GetKeys().lower_bound(start); key != GetKeys().end() && key->starts_with(start); ++key)
        keys.push_back(*key);
    return keys;
}

void SaveStore::Delete(const std::string& key) {
    SaveStore& store = Service<SaveStore>();
    if (store.isProtected || (store.isReplaced && !store.savingEnabled) || store.keyIndex.erase(key) == 0) return;
    store.indexDirty = true;
    store.unsaved[key] = "";
    if (!SaveStep::IsOpen()) store.WriteUnsaved();
}

std::string SaveStore::IndexText(const std::set<std::string>& keys) {
    return fmt::format("{}", fmt::join(keys, std::string(1, separator)));
}

void SaveStore::FlushIndex() { Service<SaveStore>().WriteUnsaved(); }

void SaveStore::LoadIndex() {
    FlushIndex();
    Service<SaveStore>().FindKeys();
}

// A program that keeps folders alike on several computers leaves "coins (conflicted copy)" or "coins.sync-conflict-2027".
static bool IsConflictCopy(const std::string& name, const std::set<std::string>& all) {
    const std::size_t end = name.find_first_of(" .(");
    return end != std::string::npos && all.contains(name.substr(0, end));
}

void SaveStore::FindKeys() {
    std::set<std::string> found;
    const std::set<std::string> files = disk->Names();
    for (const std::string& name : files)
        if (const std::string key = KeyForFileName(name); IsKey(key) && !IsConflictCopy(name, files)) found.insert(key);
    for (const auto& [key, bytes] : unsaved)
        if (keyIndex.contains(key)) found.insert(key);
        else found.erase(key);
    keyIndex = std::move(found);
}
