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
constexpr auto stepEnding = ".step";  // beside the folder

SaveStore::Lock::Lock(const std::string& path) : path(path) {
    fs::create_directories(fs::path(path).parent_path());
    file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0) return;
    const int error = errno;
    if (file >= 0) close(file);
    if (error == EWOULDBLOCK) throw std::runtime_error("The game is running already.");
    throw std::system_error(error, std::generic_category(), path);
}

SaveStore::Lock::~Lock() { close(file); }

bool SaveStore::Lock::IsInPlace() const { return IsStill(path, file); }

static void Place(DiskWriter& disk, const std::string& name, const std::string& content) {  // empty: it was deleted
    if (content.empty()) disk.Remove(name);
    else disk.Write(name, content);
}

SaveStore::SaveStore(std::string directory)
    : dataDirectory(std::move(directory)),
      disk(std::make_unique<DiskWriter>(dataDirectory)) {
    mark.emplace(dataDirectory + lockName);
    Guard(nullptr, "save", [this] {  // a killed game may have written a part of its last step
        const auto step = FromFile(ReadFile(dataDirectory + stepEnding).value_or(""));
        for (const auto& [name, content] : UnpackFiles(step.value_or(""))) Place(*disk, name, content);
    });
    unlink((dataDirectory + stepEnding).c_str());
    FindKeys();
}

SaveStore::~SaveStore() = default;

static bool IsKey(const std::string& key) {
    return !key.empty() && key[0] != '.' && key.find_first_of(std::string_view("/|\0", 3)) == std::string::npos;
}

// One changed byte always gives another sum, and zeros never give 0.
static std::uint32_t Checksum(std::string_view bytes) {
    std::uint32_t sum = 2166136261;
    for (const char each : bytes) sum = (sum ^ static_cast<std::uint8_t>(each)) * 16777619;
    return sum;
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
    Length length = 0;  // all there is to go by in the files of older games
    FromBytes(content, length);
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
    const bool isKnown = store.unsaved.Remove(key);
    if (SaveStep::IsOpen()) {
        store.unsaved[key] = bytes;
        return true;
    }
    if (!store.HasFolder()) return false;
    try {
        store.disk->Write(FileNameForKey(key), ToFile(bytes));
        return true;
    } catch (const std::exception& error) {
        if (!isKnown) LogMistake(nullptr, "save " + key, error);
        store.unsaved[key] = bytes;
        return false;
    }
}

// What belongs together is complete in one file before the first value gets its own. After a failure the others wait for
// the next frame, which begins with the one behind it.
void SaveStore::WriteUnsaved() {
    const bool isStep = unsaved.Count() > 1;
    const auto contentOf = [this](const std::string& key, const std::string& bytes) {
        return keyIndex.contains(key) ? ToFile(bytes) : "";
    };
    if (isStep) {
        ArchivedFiles files;
        for (const auto& [key, bytes] : unsaved) files[FileNameForKey(key)] = contentOf(key, bytes);
        try {
            WriteFile(dataDirectory + stepEnding, ToFile(PackFiles(files)), DiskWrite::Later);
        } catch (const std::exception&) {
            // The disk is full. Each value says so itself.
        }
    }
    while (unsaved.Count() > 0) {
        const auto [key, bytes] = *unsaved.begin();
        unsaved.Remove(key);
        try {
            Place(*disk, FileNameForKey(key), contentOf(key, bytes));
        } catch (const std::exception& error) {
            if (!isTold) LogMistake(nullptr, "save " + key, error);
            unsaved[key] = bytes;
            break;
        }
    }
    if (isStep) unlink((dataDirectory + stepEnding).c_str());
    const bool wasTold = std::exchange(isTold, unsaved.Count() > 0);
    if (isTold && !wasTold) onFailure.Send();
}

std::optional<std::string> SaveStore::ReadBytes(const std::string& key) {
    if (!Has(key)) return {};
    SaveStore& store = Service<SaveStore>();
    std::optional<std::string> bytes;
    if (const std::string* unsaved = store.unsaved.Find(key)) bytes = *unsaved;
    for (const char* version : DiskWriter::versions)
        Guard(nullptr, "save " + key, [&] {
            if (bytes) return;
            const auto file = ReadFile(store.PathOf(FileNameForKey(key)) + version);
            if (file && !file->empty() && !(bytes = FromFile(*file))) ThrowBadData("the file is damaged");
        });
    return bytes && !bytes->empty() ? bytes : std::nullopt;
}

bool SaveStore::HasFile(const std::string& key) const {
    const std::string file = PathOf(FileNameForKey(key));
    std::error_code failed;  // then it isn't
    return std::ranges::any_of(DiskWriter::versions,
                               [&](const char* version) { return fs::exists(file + version, failed); });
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
    store.unsaved.Remove(key);
    if (SaveStep::IsOpen()) store.unsaved[key] = "";
    else if (store.HasFolder()) store.disk->Remove(FileNameForKey(key));
}

std::string SaveStore::IndexText(const std::set<std::string>& keys) {
    return fmt::format("{}", fmt::join(keys, std::string(1, separator)));
}

void SaveStore::FlushIndex() {
    SaveStore& store = Service<SaveStore>();
    if (!store.HasFolder()) return;
    store.WriteUnsaved();
    if (!store.indexDirty) return;
    const std::string text = IndexText(store.keyIndex);
    try {
        for (const char* name : {indexName, backupIndexName})
            if (text.empty()) store.disk->Remove(name);
            else store.disk->Write(name, text);
        store.indexDirty = false;
    } catch (const std::exception&) {
        // The next frame tries again. Whoever saves on this disk hears that it is full.
    }
}

void SaveStore::LoadIndex() {
    FlushIndex();
    Service<SaveStore>().FindKeys();
}

// A program that keeps folders alike on several computers leaves "coins (conflicted copy)" or "coins.sync-conflict-2027".
static bool IsConflictCopy(const std::string& name, const std::map<std::string, bool>& all) {
    const std::size_t end = name.find_first_of(" .(");
    return end != std::string::npos && all.contains(name.substr(0, end));
}

void SaveStore::FindKeys() {
    keyIndex.clear();
    for (const auto& [key, bytes] : unsaved)
        if (!bytes.empty()) keyIndex.insert(key);
    const auto files = disk->List();
    for (const auto& [name, isFresh] : files) {
        const std::string key = KeyForFileName(name);
        if (!IsKey(key) || IsConflictCopy(name, files)) continue;
        keyIndex.insert(key);
        if (!isFresh) continue;
        Guard(nullptr, "save " + key, [&] {  // a killed game left it
            if (FromFile(ReadFile(PathOf(name) + DiskWriter::fresh).value_or(""))) disk->Settle(name);
        });
    }
}
