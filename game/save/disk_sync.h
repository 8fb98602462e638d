#pragma once

#include <condition_variable>
#include <mutex>
#include <set>
#include <string>
#include <thread>

// Brings freshly written files from the system's memory onto the disk itself. That takes long, so it has a thread of
// its own. Until then a power cut may cost what they hold; the end of the program does not.
class DiskSync {
public:
    explicit DiskSync(std::string folder) : folder(std::move(folder)) {}

    void Add(const std::string& name);  // of a file in the folder

private:
    void Run(std::stop_token stop);

    const std::string folder;
    std::mutex mutex;
    std::condition_variable_any wake;
    std::set<std::string> names;
    std::jthread thread;  // runs from the first file on; brings all to the disk before it ends
};
