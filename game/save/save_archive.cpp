#include "game/save/save_archive.h"
#include "engine/base/clock.h"
#include "engine/system/files.h"
#include "game/save/disk_writer.h"
#include "game/save/save_store.h"

#include <fmt/format.h>

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <sstream>

namespace fs = std::filesystem;

// The archive is a row of records, by pairs: the name of a file, then its content. Each starts with its length.
using Length = std::int32_t;

static void AddRecord(std::string& archive, const std::string& record) {
    archive += ToBytes(static_cast<Length>(record.size())) + record;
}

static std::string TakeRecord(std::string_view& archive) {
    if (archive.size() < sizeof(Length)) ThrowBadData("the archive is damaged");
    const auto length = WholeNumber<Length>(std::string(archive.substr(0, sizeof(Length))));
    archive.remove_prefix(sizeof(Length));
    if (length < 0 || static_cast<std::size_t>(length) > archive.size()) ThrowBadData("the archive is damaged");
    const std::string record(archive.substr(0, length));
    archive.remove_prefix(length);
    return record;
}

std::string PackFiles(const ArchivedFiles& files) {
    std::string archive;
    for (const auto& [name, content] : files) {
        AddRecord(archive, name);
        AddRecord(archive, content);
    }
    return archive;
}

ArchivedFiles UnpackFiles(std::string_view archive) {
    ArchivedFiles files;
    while (!archive.empty()) {
        const std::string name = TakeRecord(archive);
        files[name] = TakeRecord(archive);
    }
    return files;
}

std::uint32_t Checksum(std::string_view bytes) {
    std::uint32_t sum = 2166136261;
    for (const char each : bytes) sum = (sum ^ static_cast<std::uint8_t>(each)) * 16777619;
    return sum;
}

static bool IsFileName(const std::string& name) {
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(std::string_view("/\0", 2)) == std::string::npos;
}

std::optional<std::string> SaveStore::ExportAll(const std::set<std::string>& without) {
    SaveStore& store = Service<SaveStore>();
    if (store.keyIndex.empty()) return {};
    store.beforeExport.Send();
    std::set<std::string> keys;
    std::ranges::set_difference(store.keyIndex, without, std::inserter(keys, keys.end()));
    ArchivedFiles files;
    files[indexName] = IndexText(keys);
    for (const std::string& key : keys) {
        const auto bytes = ReadBytes(key);  // none, too, when it is empty
        files[FileNameForKey(key)] = bytes || store.HasFile(key) ? ToFile(bytes.value_or("")) : "";
    }
    return PackFiles(files);
}

// Throws unless it is whole.
SaveStore::Files SaveStore::FilesIn(std::string_view archive) {
    Files files;
    for (const auto& [name, content] : UnpackFiles(archive)) {
        if (!IsFileName(name)) continue;
        const bool isValue = name[0] != '.' && !content.empty();
        if (isValue && !FromFile(content)) ThrowBadData("the archive is damaged");
        files[name] = content;
    }
    const std::string* index = files.Find(indexName);
    if (!index) ThrowBadData("this is no archive");
    std::istringstream keys(*index);
    for (std::string key; std::getline(keys, key, '|');)
        if (!files.Find(FileNameForKey(key))) ThrowBadData("the archive is cut short");
    return files;
}

std::optional<std::string> SaveStore::ReadFrom(std::string_view archive, const std::string& key) {
    try {
        const Files files = FilesIn(archive);
        const std::string* file = files.Find(FileNameForKey(key));
        return file && !file->empty() ? FromFile(*file) : std::nullopt;
    } catch (const std::exception& error) {
        LogNote(fmt::format("Archive of a save: {}", error.what()));
        return {};
    }
}

bool SaveStore::ImportAll(std::string_view archive, bool reload) {
    SaveStore& store = Service<SaveStore>();
    if (archive.empty()) return false;
    const bool done = Guard(nullptr, "import of a save", [&] { store.ReplaceAll(FilesIn(archive)); });
    if (done && reload) store.FindKeys();
    if (done && !reload) store.WaitForNextStart();
    return done;
}

void SaveStore::DeleteAll() { Service<SaveStore>().ReplaceAll({}); }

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

// The new folder is complete before it changes places with the old one.
void SaveStore::ReplaceAll(const Files& files) {
    if (isProtected) throw std::runtime_error("a newer version of the game owns this save");
    const DraftFolder fresh(dataDirectory + ".new");
    for (const auto& [name, content] : files) WriteFile(fresh.path + '/' + name, content, DiskWrite::Later);
    SyncDisk(fresh.path);
    const std::string kept = ChangePlaces(fresh.path);
    std::vector<std::string> others = GetKept();
    std::erase(others, kept);
    others.resize(others.size() - std::min(others.size(), mostKept - 1));
    for (const std::string& oldest : others) {
        std::error_code ignored;  // then it stays
        fs::rename(KeptFolder() + oldest, fresh.path, ignored);
        fresh.Remove();
    }
}

// Kept saves lie beside the folder, each whole at any moment and called by its date.
std::string SaveStore::KeptFolder() { return Service<SaveStore>().dataDirectory + ".kept/"; }

static std::string NewName(const std::string& folder) {
    const auto now = static_cast<std::time_t>(OnDemand<Clock>().date);
    tm local{};
    localtime_r(&now, &local);
    char date[32];
    std::strftime(date, sizeof date, "%Y-%m-%d %H:%M:%S", &local);
    std::string name = date;
    for (int i = 2; fs::exists(folder + name); ++i) name = fmt::format("{} ({})", date, i);
    return name;
}

std::string SaveStore::ChangePlaces(const std::string& folder) {
    FlushIndex();
    if (unsaved.Count() > 0) throw std::runtime_error("the disk is full");
    fs::create_directories(KeptFolder());
    const std::string name = NewName(KeptFolder()), kept = KeptFolder() + name;
    fs::rename(folder, kept);
    try {
        disk->ChangePlaces(kept);
    } catch (...) {
        fs::rename(kept, folder);
        throw;
    }
    mark.emplace(dataDirectory + lockName);
    keyIndex.clear();
    indexDirty = false;
    return name;
}

std::vector<std::string> SaveStore::GetKept() {
    std::vector<std::string> names;
    std::error_code failed;  // then there are none
    for (const auto& each : fs::directory_iterator(KeptFolder(), failed)) names.push_back(each.path().filename());
    std::ranges::sort(names);
    return names;
}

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
