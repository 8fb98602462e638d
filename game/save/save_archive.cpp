#include "game/save/save_archive.h"
#include "engine/system/files.h"
#include "game/save/save_store.h"

#include <fcntl.h>
#include <stdio.h>

#include <filesystem>
#include <sstream>

namespace fs = std::filesystem;

// The archive is a row of records, by pairs: the name of a file, then its content. Each starts with its length.
using Length = std::int32_t;

static void AddRecord(std::string& archive, const std::string& record) {
    archive += ToBytes(static_cast<Length>(record.size())) + record;
}

static std::string TakeRecord(std::string_view& archive) {
    Length length = 0;
    FromBytes(std::string(archive.substr(0, sizeof(length))), length);
    archive.remove_prefix(sizeof(length));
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

static bool IsFileName(const std::string& name) {
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(std::string_view("/\0", 2)) == std::string::npos;
}

std::optional<std::string> SaveStore::ExportAll() {
    SaveStore& store = Service<SaveStore>();
    if (store.keyIndex.empty()) return {};
    store.beforeExport.Send();
    ArchivedFiles files;
    files[indexName] = store.IndexText();
    for (const std::string& key : store.keyIndex) {
        const auto bytes = ReadBytes(key);
        files[FileNameForKey(key)] = bytes ? ToFile(*bytes) : "";
    }
    return PackFiles(files);
}

bool SaveStore::ImportAll(std::string_view archive, bool reload) {
    SaveStore& store = Service<SaveStore>();
    if (archive.empty()) return false;
    const bool done = Guard(nullptr, "import of a save", [&] {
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
        store.ReplaceAll(files);
    });
    if (done && reload) store.FindKeys();
    if (done && !reload) store.savingEnabled = false;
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

// The new folder is complete before it changes places with the old one, in one step.
void SaveStore::ReplaceAll(const Files& files) {
    if (isProtected) throw std::runtime_error("a newer version of the game owns this save");
    const DraftFolder fresh(dataDirectory + ".new");
    for (const auto& [name, content] : files) WriteFile(fresh.path + '/' + name, content, DiskWrite::Later);
    SyncDisk(fresh.path);
    if (renameat2(AT_FDCWD, fresh.path.c_str(), AT_FDCWD, dataDirectory.c_str(), RENAME_EXCHANGE) != 0)
        throw std::system_error(errno, std::generic_category(), dataDirectory);
    keyIndex.clear();
    unsaved.Clear();
    indexDirty = false;
}
