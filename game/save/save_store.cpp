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

SaveStore::Lock::Lock(const std::string& path) {
    fs::create_directories(fs::path(path).parent_path());
    file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0) return;
    const int error = errno;
    if (file >= 0) close(file);
    if (error == EWOULDBLOCK) throw std::runtime_error("The game is running already.");
    throw std::system_error(error, std::generic_category(), path);
}

SaveStore::Lock::~Lock() { close(file); }

SaveStore::SaveStore(std::string directory) : dataDirectory(std::move(directory)) {
    fs::create_directories(dataDirectory);
    FindKeys();
}

static bool IsKey(const std::string& key) {
    return !key.empty() && key[0] != '.' && key.find_first_of(std::string_view("/|\0", 3)) == std::string::npos;
}

std::string SaveStore::ToFile(std::string_view bytes) {
    return ToBytes(static_cast<Length>(bytes.size())) + Scramble(bytes);
}

std::optional<std::string> SaveStore::FromFile(const std::string& content) {
    Length length = 0;
    if (content.size() < sizeof(length)) return {};
    FromBytes(content, length);
    if (length > static_cast<std::int64_t>(content.size() - sizeof(length))) return {};
    return Unscramble(content.substr(sizeof(length), std::max(length, 0)));
}

bool SaveStore::WriteBytes(const std::string& key, std::string_view bytes) {
    SaveStore& store = Service<SaveStore>();
    if (!store.savingEnabled) return false;
    if (!IsKey(key)) throw std::invalid_argument(fmt::format("\"{}\" can be no key of the save", key));

    const auto write = [&, content = ToFile(bytes)] { store.disk.Write(FileNameForKey(key), content); };
    try {
        write();
    } catch (const std::exception&) {
        if (!Guard(nullptr, "save " + key, write)) return false;
    }
    store.indexDirty |= store.keyIndex.insert(key).second;
    return true;
}

std::optional<std::string> SaveStore::ReadBytes(const std::string& key) {
    if (!Has(key)) return {};
    std::optional<std::string> bytes;
    Guard(nullptr, "save " + key, [&] {
        const std::string path = Service<SaveStore>().PathOf(FileNameForKey(key));
        if (const auto file = ReadFile(path + DiskWriter::fresh)) bytes = FromFile(*file);
        if (bytes) return;
        const auto file = ReadFile(path);
        if (file && !file->empty() && !(bytes = FromFile(*file))) ThrowBadData("the file is damaged");
    });
    return bytes && !bytes->empty() ? bytes : std::nullopt;
}

void SaveStore::Delete(const std::string& key) {
    SaveStore& store = Service<SaveStore>();
    if (store.keyIndex.erase(key) == 0) return;
    store.indexDirty = true;
    store.disk.Remove(FileNameForKey(key));
}

std::string SaveStore::IndexText() const { return fmt::format("{}", fmt::join(keyIndex, std::string(1, separator))); }

void SaveStore::FlushIndex() {
    SaveStore& store = Service<SaveStore>();
    if (!store.indexDirty) return;
    const std::string text = store.IndexText();
    try {
        for (const char* name : {indexName, backupIndexName})
            if (text.empty()) store.disk.Remove(name);
            else store.disk.Write(name, text);
        store.indexDirty = false;
    } catch (const std::exception&) {
        // The next frame tries again. Whoever saves on this disk hears that it is full.
    }
}

void SaveStore::LoadIndex() {
    FlushIndex();
    Service<SaveStore>().FindKeys();
}

// A fresh index is left when the last start did not end well. It may have lost content in a power cut, and with it keys.
// Then the files' own names tell better which there are.
void SaveStore::FindKeys() {
    keyIndex.clear();
    std::string text;
    const bool isOnDisk = !fs::exists(PathOf(indexName) + DiskWriter::fresh);
    for (const char* name : {indexName, backupIndexName})
        if (isOnDisk && text.empty()) Guard(nullptr, name, [&] { text = ReadFile(PathOf(name)).value_or(""); });

    for (std::size_t start = 0, end; start < text.size(); start = end + 1) {
        end = std::min(text.find(separator, start), text.size());
        if (const std::string key = text.substr(start, end - start); IsKey(key)) keyIndex.insert(key);
    }
    if (!text.empty()) return;
    for (const fs::path& file : fs::directory_iterator(dataDirectory)) {
        const fs::path name = file.extension() == DiskWriter::fresh ? file.stem() : file.filename();
        if (const std::string key = KeyForFileName(name); IsKey(key)) indexDirty |= keyIndex.insert(key).second;
    }
}
