#include "game/save/disk_writer.h"
#include "engine/system/files.h"

#include <fcntl.h>
#include <stdio.h>
#include <unistd.h>

#include <filesystem>
#include <system_error>
#include <utility>

void DiskWriter::Write(const std::string& name, std::string_view content) {
    const std::string draft = folder + "/.draft", file = folder + '/' + name + fresh;
    WriteFile(draft, content, DiskWrite::Later);
    {
        const std::scoped_lock lock(mutex);
        // Renaming over a file makes ext4 write at once, for about a millisecond. Exchanging two does not.
        if (renameat2(AT_FDCWD, draft.c_str(), AT_FDCWD, file.c_str(), RENAME_EXCHANGE) == 0) unlink(draft.c_str());
        else if (rename(draft.c_str(), file.c_str()) != 0)
            throw std::system_error(errno, std::generic_category(), file);
        names.insert(name);
    }
    if (!thread.joinable()) thread = std::jthread([this](std::stop_token stop) { Run(stop); });
    wake.notify_one();
}

void DiskWriter::Remove(const std::string& name) {
    const std::scoped_lock lock(mutex);
    std::filesystem::remove(folder + '/' + name);  // first, or a crash in between would bring back an old value
    std::filesystem::remove(folder + '/' + name + fresh);
}

void DiskWriter::Run(std::stop_token stop) {
    constexpr auto pause = std::chrono::milliseconds(500);  // what changes often is brought to the disk once
    std::unique_lock lock(mutex);
    while (wake.wait(lock, stop, [this] { return !names.empty(); })) {
        wake.wait_for(lock, stop, pause, [] { return false; });
        const auto due = std::exchange(names, {});
        lock.unlock();
        for (const std::string& name : due) Settle(name);
        lock.lock();
    }
}

void DiskWriter::Settle(const std::string& name) {
    const std::string old = folder + '/' + name, file = old + fresh;
    const int handle = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return;  // removed meanwhile
    const bool isOnDisk = fsync(handle) == 0;
    close(handle);
    const std::scoped_lock lock(mutex);
    if (isOnDisk) rename(file.c_str(), old.c_str());
}
