#include "game/save/disk_sync.h"

#include <fcntl.h>
#include <unistd.h>

#include <utility>

static void Sync(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return;  // deleted meanwhile
    fsync(file);
    close(file);
}

void DiskSync::Add(const std::string& name) {
    {
        const std::scoped_lock lock(mutex);
        names.insert(name);
    }
    if (!thread.joinable()) thread = std::jthread([this](std::stop_token stop) { Run(stop); });
    wake.notify_one();
}

void DiskSync::Run(std::stop_token stop) {
    constexpr auto pause = std::chrono::milliseconds(500);  // what changes often is written once
    std::unique_lock lock(mutex);
    while (wake.wait(lock, stop, [this] { return !names.empty(); })) {
        wake.wait_for(lock, stop, pause, [] { return false; });
        const auto fresh = std::exchange(names, {});
        lock.unlock();
        for (const std::string& name : fresh) Sync(folder + '/' + name);
        Sync(folder);  // their names
        lock.lock();
    }
}
