#pragma once

#include <condition_variable>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>

// Writes small files of one folder without letting anybody wait for the disk. What is new lies beside the old file at
// first: complete from the first moment on, but only in the system's memory, which outlives this program and no power
// cut. A thread brings it onto the disk itself, and only then it takes the old file's place, which is kept as well. So
// whoever reads a file takes the first of its versions that is whole.
class DiskWriter {
public:
    static constexpr auto fresh = ".new", former = ".old";  // follow the name of a file
    static constexpr const char* versions[] = {fresh, "", former};

    explicit DiskWriter(std::string folder) : folder(std::move(folder)) {}

    void Write(const std::string& name, std::string_view content);  // throws when it can't; then all is as it was
    void Settle(const std::string& name);                           // brings what a killed game left onto the disk
    void Remove(const std::string& name);                           // not listed any more; reading it makes no sense
    void ChangePlaces(const std::string& other);  // its folder and this one, in one step. Throws when they can't
    std::map<std::string, bool> List();  // all names, however many versions there are, and whether one is fresh

private:
    using Names = std::set<std::string>;
    void Place(const std::string& name, std::string_view content, Names& task);
    void Add(const std::string& name, Names& task);
    void Run(std::stop_token stop);
    void BringToDisk(const std::string& name);
    void Delete(const std::string& name) const;

    const std::string folder;
    std::mutex mutex;  // while files change places
    std::condition_variable_any wake;
    Names written, removed;  // tasks of the thread
    std::jthread thread;     // runs from the first file on; all of them are in place when it ends
};
