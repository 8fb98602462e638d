#pragma once

#include "game/save/packed_files.h"

#include <condition_variable>
#include <mutex>
#include <optional>
#include <set>
#include <thread>

// Writes small files of one folder without letting anybody wait for the disk. What changes together is a step, which
// counts whole or not at all. At first it lies in a file of its own, complete from the first moment on, but only in the
// system's memory, which outlives this program and no power cut. A thread brings it onto the disk, and only then its
// files take their places, one by one. What stood there is kept as well, so whoever reads a file that has taken its
// place looks for the first of its versions that is whole.
class DiskWriter {
public:
    static constexpr const char* versions[] = {".new", "", ".old"};  // follow the name of a file

    explicit DiskWriter(std::string folder);  // makes it if needed, and goes on with what a killed game has left

    // Empty: the file is removed. Throws when it can't; then all is as it was.
    void Write(const ArchivedFiles& step);
    std::optional<std::string> FindWaiting(const std::string& name);  // a file that hasn't taken its place yet
    std::set<std::string> Names();                                    // of all files that are not removed
    void Finish() { thread = {}; }  // waits until all files are in place, unless the disk is full
    // Its folder and this one, after that. Throws when they can't.
    void ChangePlaces(const std::string& other);

private:
    struct Steps {  // all since the last that were brought onto the disk, as one
        const std::string path;
        ArchivedFiles files = {};
        bool Read();  // false when they are damaged
    };
    bool HasWork() const { return next.files.Count() + due.files.Count() > 0; }
    void Start();
    void Run(std::stop_token stop);
    bool BringToDisk() const;
    void Place(const std::string& name, const std::string& content) const;

    const std::string folder;
    bool isMissing;  // the folder, since the disk took nothing
    std::mutex mutex;
    std::condition_variable_any wake;
    Steps next{folder + "/.next"}, due{folder + "/.due"};  // the thread has the second ones in hand
    std::jthread thread;  // runs from the first step on, and ends when all files are in place
};
