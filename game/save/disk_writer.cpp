#include "game/save/disk_writer.h"
#include "engine/system/files.h"
#include "game/save/payload.h"

#include <fcntl.h>
#include <stdio.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <system_error>
#include <utility>

namespace fs = std::filesystem;

static constexpr auto fresh = DiskWriter::versions[0], former = DiskWriter::versions[2];

DiskWriter::DiskWriter(std::string path) : folder(std::move(path)) {
    std::error_code failed;
    fs::create_directories(folder, failed);
    isMissing = IsFullOrReadOnly(failed);
    if (failed && !isMissing) throw std::system_error(failed, folder);
    if (!due.Read()) unlink(next.path.c_str());  // it builds on what is lost
    next.Read();
    if (HasWork()) Start();
}

bool DiskWriter::Steps::Read() {
    try {
        const auto content = ReadFile(path);
        if (!content) return true;
        const std::size_t length = std::max(content->size(), sizeof(std::uint32_t)) - sizeof(std::uint32_t);
        const std::string packed = content->substr(0, length);
        if (content->substr(length) != ToBytes(Checksum(packed))) ThrowBadData("the power was cut");
        files = UnpackFiles(packed);
        return true;
    } catch (const std::exception&) {
        unlink(path.c_str());
        return false;
    }
}

void DiskWriter::Start() {
    if (!thread.joinable()) thread = std::jthread([this](std::stop_token stop) { Run(stop); });
    wake.notify_one();
}

void DiskWriter::Write(const ArchivedFiles& step) {
    const std::scoped_lock lock(mutex);
    if (isMissing) fs::create_directories(folder);
    isMissing = false;
    ArchivedFiles all = next.files;
    for (const auto& [name, content] : step) all[name] = content;
    const std::string packed = PackFiles(all), draft = folder + "/.draft";
    WriteInFolder(draft, packed + ToBytes(Checksum(packed)), DiskWrite::Later);
    // Renaming over a file makes ext4 write at once, for about a millisecond. Exchanging two does not.
    if (renameat2(AT_FDCWD, draft.c_str(), AT_FDCWD, next.path.c_str(), RENAME_EXCHANGE) == 0) unlink(draft.c_str());
    else fs::rename(draft, next.path);
    next.files = std::move(all);
    Start();
}

std::optional<std::string> DiskWriter::FindWaiting(const std::string& name) {
    const std::scoped_lock lock(mutex);
    for (const Steps* steps : {&next, &due})
        if (const std::string* content = steps->files.Find(name)) return *content;
    return {};
}

// A killed game may also leave "coins.old.new".
static std::string WithoutEndings(std::string name) {
    while (name.ends_with(fresh) || name.ends_with(former)) name.resize(name.size() - std::strlen(fresh));
    return name;
}

std::set<std::string> DiskWriter::Names() {
    const std::scoped_lock lock(mutex);
    std::set<std::string> all;
    if (isMissing) return all;
    for (const fs::path& file : fs::directory_iterator(folder)) all.insert(WithoutEndings(file.filename()));
    for (const Steps* steps : {&due, &next})
        for (const auto& [name, content] : steps->files)
            if (content.empty()) all.erase(name);
            else all.insert(name);
    return all;
}

void DiskWriter::ChangePlaces(const std::string& other) {
    Finish();  // on a full disk, the steps leave with their folder
    SwapFolders(other, folder);
    next.files.Clear();
    due.files.Clear();
}

void DiskWriter::Run(std::stop_token stop) {
    constexpr auto pause = std::chrono::milliseconds(500);  // what changes often is brought to the disk once
    std::unique_lock lock(mutex);
    while (wake.wait(lock, stop, [this] { return HasWork(); })) {
        wake.wait_for(lock, stop, pause, [] { return false; });
        if (due.files.Count() == 0 && rename(next.path.c_str(), due.path.c_str()) == 0)
            due.files = std::exchange(next.files, {});
        lock.unlock();
        const bool isDone = BringToDisk();
        lock.lock();
        if (isDone) due.files.Clear();
        else if (stop.stop_requested()) return;
    }
}

static void Sync(const std::string& path) {
    const int handle = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    const int error = handle < 0 || fsync(handle) != 0 ? errno : 0;
    if (handle >= 0) close(handle);
    if (error != 0 && error != EINVAL)  // which means that there is no need to, or no way
        throw std::system_error(error, std::generic_category(), path);
}

// False while the disk is full, read-only or gone. Whoever saves hears of it.
bool DiskWriter::BringToDisk() const {
    try {
        Sync(due.path);
        Sync(folder);
        for (const auto& [name, content] : due.files) {
            if (!fs::exists(due.path)) return false;  // somebody has deleted the folder, which a file would bring back
            Place(name, content);
        }
        Sync(folder);
        fs::remove(due.path);
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

// A folder with that name, or a link to one, is somebody's own. It stays, and nothing waits for it.
static void Remove(const std::string& file) {
    std::error_code failed;  // then it isn't
    if (!fs::is_directory(file, failed)) fs::remove(file);
}

void DiskWriter::Place(const std::string& name, const std::string& content) const {
    const std::string file = folder + '/' + name;
    if (content.empty()) {
        for (const char* version : versions) Remove(file + version);
        return;
    }
    WriteInFolder(file + fresh, content);
    if (fs::exists(file)) fs::rename(file, file + former);
    else WriteInFolder(file + former, content, DiskWrite::Later);  // the first of its name is kept twice
    fs::rename(file + fresh, file);
}
