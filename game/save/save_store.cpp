#include "game/save/save_store.h"
#include "engine/system/files.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

namespace fs = std::filesystem;

// A value's file starts with the length of the rest.
using Length = std::int32_t;

constexpr char separator = '|';

static int Lock(const std::string& path) {
    fs::create_directories(fs::path(path).parent_path());
    const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0) return file;
    const int error = errno;
    if (file >= 0) close(file);
    throw std::runtime_error(error == EWOULDBLOCK ? "The game is running already." : path + ": " + strerror(error));
}

SaveStore::SaveStore(std::string directory) : dataDirectory(std::move(directory)), lock(Lock(dataDirectory + ".lock")) {
    fs::create_directories(dataDirectory);
    FindKeys();
}

SaveStore::~SaveStore() { close(lock); }

static bool IsKey(const std::string& key) {
    return !key.empty() && key[0] != '.' && key.find_first_of(std::string_view("/|\0", 3)) == std::string::npos;
}

bool SaveStore::WriteBytes(const std::string& key, std::string_view bytes) {
    SaveStore& store = Service<SaveStore>();
    if (!store.savingEnabled) return false;
    if (!IsKey(key)) throw std::invalid_argument(fmt::format("\"{}\" can be no key of the save", key));

    const std::string content = ToBytes(static_cast<Length>(bytes.size())) + Scramble(bytes);
    const auto write = [&] { WriteFile(store.PathOf(FileNameForKey(key)), content, DiskWrite::Later); };
    try {
        write();
    } catch (const std::exception&) {
        if (!Guard(nullptr, "save " + key, write)) return false;
    }
    store.diskSync.Add(FileNameForKey(key));
    store.indexDirty |= store.keyIndex.insert(key).second;
    return true;
}

std::optional<std::string> SaveStore::ReadBytes(const std::string& key) {
    if (!Has(key)) return {};
    std::optional<std::string> bytes;
    Guard(nullptr, "save " + key, [&] {
        const auto content = ReadFile(Service<SaveStore>().PathOf(FileNameForKey(key)));
        if (!content || content->empty()) return;
        Length length = 0;
        FromBytes(*content, length);
        if (length <= 0) return;
        if (static_cast<std::size_t>(length) > content->size() - sizeof(length)) ThrowBadData("the file is damaged");
        bytes = Unscramble({content->data() + sizeof(length), static_cast<std::size_t>(length)});
    });
    return bytes;
}

void SaveStore::Delete(const std::string& key) {
    SaveStore& store = Service<SaveStore>();
    if (store.keyIndex.erase(key) == 0) return;
    store.indexDirty = true;
    fs::remove(store.PathOf(FileNameForKey(key)));
}

void SaveStore::FlushIndex() {
    SaveStore& store = Service<SaveStore>();
    if (!store.indexDirty) return;
    const std::string text = fmt::format("{}", fmt::join(store.keyIndex, std::string(1, separator)));
    try {
        for (const char* name : {indexName, backupIndexName}) {
            if (text.empty()) fs::remove(store.PathOf(name));
            else WriteFile(store.PathOf(name), text, DiskWrite::Later);
            store.diskSync.Add(name);
        }
        store.indexDirty = false;
    } catch (const std::exception&) {
        // The next frame tries again. Whoever saves on this disk hears that it is full.
    }
}

void SaveStore::LoadIndex() {
    FlushIndex();
    Service<SaveStore>().FindKeys();
}

void SaveStore::FindKeys() {
    keyIndex.clear();
    std::string text;
    for (const char* name : {indexName, backupIndexName})
        if (text.empty()) Guard(nullptr, name, [&] { text = ReadFile(PathOf(name)).value_or(""); });

    for (std::size_t start = 0, end; start < text.size(); start = end + 1) {
        end = std::min(text.find(separator, start), text.size());
        if (const std::string key = text.substr(start, end - start); IsKey(key)) keyIndex.insert(key);
    }
    if (!text.empty()) return;
    for (const fs::path& file : fs::directory_iterator(dataDirectory))
        if (const std::string key = KeyForFileName(file.filename()); IsKey(key) && file.extension() != ".new")
            indexDirty |= keyIndex.insert(key).second;
}
