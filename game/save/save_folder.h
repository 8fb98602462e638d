#pragma once

#include "game/save/found_save.h"
#include "game/save/kept_saves.h"

#include <memory>
#include <stdexcept>

class DiskWriter;

// The folder of a save, which one running game has for itself.
class SaveFolder {
public:
    struct InUse : std::runtime_error {
        using runtime_error::runtime_error;
    };
    // Makes it if needed. Throws InUse when another running game has it.
    explicit SaveFolder(const std::string& dataDirectory);
    ~SaveFolder();

    const std::string dataDirectory;
    const KeptSaves kept;

    FoundSave Read();
    void Write(const ArchivedFiles& step);  // whole or not at all; throws when it can't. Empty files are removed
    bool IsInPlace() const;                 // false once it was deleted or moved, or ChangePlaces has left it aside
    // With another one, which has a whole save; this one's is kept. Returns its name there. Throws when they can't.
    std::string ChangePlaces(const std::string& other);
    void Close();  // when all is on the disk; another game may have it then

private:
    class Lock {  // on a file, for as long as it lives
    public:
        // None when the disk is full or read-only. Throws InUse.
        static std::optional<Lock> TryTake(const std::string& path);
        Lock(Lock&& other) noexcept;
        Lock& operator=(Lock&& other) noexcept;
        ~Lock();
        bool IsInPlace() const;

    private:
        Lock(const std::string& path, int file) : path(path), file(file) {}
        std::string path;
        int file;
    };

    std::optional<Lock> lock;
    std::optional<Lock> mark;  // on a file in the folder, which goes with it
    bool isAside = false;      // until the next start
    const std::unique_ptr<DiskWriter> disk;
    std::set<std::string> outdated;  // files of older games, which go with the next step
    SavedValues replaced;            // ours, whose place they took; the next step keeps these first
};
