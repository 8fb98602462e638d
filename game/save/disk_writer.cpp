#include "game/save/disk_writer.h"
#include "engine/system/files.h"

#include <fcntl.h>
#include <stdio.h>
#include <unistd.h>

#include <filesystem>
#include <system_error>
#include <utility>

namespace fs = std::filesystem;

static constexpr std::string_view removal = "removed";  // stands in the fresh file

void DiskWriter::Write(const std::string& name, std::string_view content) { Place(name, content, written); }

void DiskWriter::Remove(const std::string& name) {
    try {
        Place(name, removal, removed);
    } catch (const std::exception&) {  // the disk is full, and this makes room
        const std::scoped_lock lock(mutex);
        Delete(name);
    }
}

void DiskWriter::Place(const std::string& name, std::string_view content, Names& task) {
    const std::string draft = folder + "/.draft", file = folder + '/' + name + fresh;
    WriteFile(draft, content, DiskWrite::Later);
    const std::scoped_lock lock(mutex);
    // Renaming over a file makes ext4 write at once, for about a millisecond. Exchanging two does not.
    if (renameat2(AT_FDCWD, draft.c_str(), AT_FDCWD, file.c_str(), RENAME_EXCHANGE) == 0) unlink(draft.c_str());
    else if (rename(draft.c_str(), file.c_str()) != 0) throw std::system_error(errno, std::generic_category(), file);
    Add(name, task);
}

void DiskWriter::Settle(const std::string& name) {
    const std::scoped_lock lock(mutex);
    Add(name, written);
}

void DiskWriter::ChangePlaces(const std::string& other) {
    const std::scoped_lock lock(mutex);
    SwapFolders(other, folder);
    written.clear();  // what waited was for the files that have left
    removed.clear();
}

void DiskWriter::Add(const std::string& name, Names& task) {
    written.erase(name);
    removed.erase(name);
    task.insert(name);
    if (!thread.joinable()) thread = std::jthread([this](std::stop_token stop) { Run(stop); });
    wake.notify_one();
}

void DiskWriter::Delete(const std::string& name) const {
    for (const char* version : {former, "", fresh})  // in this order, or a crash in between would bring back an old one
        fs::remove(folder + '/' + name + version);
}

std::map<std::string, bool> DiskWriter::List() {
    const std::scoped_lock lock(mutex);
    std::map<std::string, bool> all;
    for (const fs::path& file : fs::directory_iterator(folder)) {
        const bool isFresh = file.extension() == fresh, isVersion = isFresh || file.extension() == former;
        all[isVersion ? file.stem() : file.filename()] |= isFresh;
    }
    std::erase_if(all, [this](const auto& each) {
        const auto& [name, isFresh] = each;
        if (!isFresh || ReadFile(folder + '/' + name + fresh) != removal) return false;
        Add(name, removed);
        return true;
    });
    return all;
}

void DiskWriter::Run(std::stop_token stop) {
    constexpr auto pause = std::chrono::milliseconds(500);  // what changes often is brought to the disk once
    std::unique_lock lock(mutex);
    while (wake.wait(lock, stop, [this] { return !written.empty() || !removed.empty(); })) {
        wake.wait_for(lock, stop, pause, [] { return false; });
        const Names due = std::exchange(written, {});
        lock.unlock();
        for (const std::string& name : due) BringToDisk(name);
        lock.lock();
        if (written.empty())
            for (const std::string& name : std::exchange(removed, {})) Delete(name);
    }
}

void DiskWriter::BringToDisk(const std::string& name) {
    const std::string file = folder + '/' + name, latest = file + fresh;
    const int handle = open(latest.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return;  // removed meanwhile
    const bool isOnDisk = fsync(handle) == 0;
    std::string before = file;
    if (std::error_code ignored; !fs::exists(file, ignored)) {  // the first of its name is kept twice
        before = folder + "/.copy";
        fs::copy_file(latest, before, fs::copy_options::overwrite_existing, ignored);
    }
    {
        const std::scoped_lock lock(mutex);
        if (isOnDisk && IsStill(latest, handle) && !removed.contains(name)) {  // else a newer one waits for its turn
            rename(before.c_str(), (file + former).c_str());
            rename(latest.c_str(), file.c_str());
        }
    }
    close(handle);
}
