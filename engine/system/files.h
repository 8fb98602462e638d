#pragma once

#include <optional>
#include <string>
#include <system_error>

// Whole files, as bytes.

// None when it is not there; throws when it can't be read.
std::optional<std::string> ReadFile(const std::string& path);

// Makes its folders, too. Whatever happens meanwhile, the whole old or the whole new file is there. Throws when the
// new one could not be written. Now: it is on the disk itself when this returns, which can take a while. Later: it
// survives the end of the program, but perhaps no power cut.
enum class DiskWrite { Now, Later };
void WriteFile(const std::string& path, std::string_view content, DiskWrite when = DiskWrite::Now);
// The same for a folder that must be there: where a disk was pulled out, nothing is left in the place where it was mounted.
void WriteInFolder(const std::string& path, std::string_view content, DiskWrite when = DiskWrite::Now);

// Was it not written because the disk is full or read-only? That may pass, so nobody need give up for it.
bool IsFullOrReadOnly(const std::error_code& error);

// Is it still the file that was opened as `handle`? Not when somebody has deleted, moved or replaced it. A disk that fails
// for a moment doesn't count.
bool IsStill(const std::string& path, int handle);

// Brings all that was written Later to the disk of this folder onto it. Quicker than file by file. Throws when it can't.
void SyncDisk(const std::string& folder);

// A new folder that goes with all that is in it; in memory, where nobody waits for a disk.
struct TemporaryFolder {
    explicit TemporaryFolder(const std::string& in = "/dev/shm");
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;

    std::string path;
};

// Two folders change places, in one step where the disk can do that. Throws when they can't. On other disks the second one
// is moved aside for a moment. So its owner calls EndSwap at his start, which ends what a killed program has begun: then
// the folder is there, whole, and what it had replaced moves to `spare`.
void SwapFolders(const std::string& one, const std::string& other);
void EndSwap(const std::string& other, const std::string& spare);
