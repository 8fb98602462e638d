#include "game/save/save_folder.h"
#include "engine/system/files.h"
#include "game/save/disk_writer.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

namespace fs = std::filesystem;

std::optional<SaveFolder::Lock> SaveFolder::Lock::TryTake(const std::string& path) {
    std::error_code failed;
    fs::create_directories(fs::path(path).parent_path(), failed);
    int file = -1;
    if (!failed) file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file < 0 && errno == EROFS && (file = open(path.c_str(), O_RDONLY | O_CLOEXEC)) < 0) errno = EROFS;
    if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0) {
        Lock lock(path, file);
        return lock.IsInPlace() ? std::optional(std::move(lock)) : std::nullopt;
    }
    const std::error_code error = failed ? failed : std::error_code(errno, std::generic_category());
    if (file >= 0) close(file);
    // A network disk locks only what can be written.
    if (IsFullOrReadOnly(error) || error == std::errc::bad_file_descriptor) return {};
    if (error == std::errc::operation_would_block) throw InUse("The game is running already.");
    throw std::system_error(error, path);
}

SaveFolder::Lock::Lock(Lock&& other) noexcept : path(other.path), file(std::exchange(other.file, -1)) {}

SaveFolder::Lock& SaveFolder::Lock::operator=(Lock&& other) noexcept {
    std::swap(path, other.path);
    std::swap(file, other.file);
    return *this;
}

SaveFolder::Lock::~Lock() {
    if (file >= 0) close(file);
}

bool SaveFolder::Lock::IsInPlace() const { return IsStill(path, file); }

static std::string LockBeside(const std::string& folder) { return folder + ".lock"; }
static std::string MarkIn(const std::string& folder) { return folder + "/.lock"; }

static std::unique_ptr<DiskWriter> Open(const std::string& folder, const KeptSaves& kept) {
    EndSwap(folder, kept.folder + kept.NewName());
    Guard(nullptr, "kept saves", [&] { kept.RenameOld(); });
    return std::make_unique<DiskWriter>(folder);
}

SaveFolder::SaveFolder(const std::string& dataDirectory)
    : dataDirectory(dataDirectory),
      kept(dataDirectory),
      lock(Lock::TryTake(LockBeside(dataDirectory))),
      disk(Open(dataDirectory, kept)) {
    mark = Lock::TryTake(MarkIn(dataDirectory));
}

SaveFolder::~SaveFolder() = default;

void SaveFolder::Close() {
    disk->Finish();
    mark.reset();
    lock.reset();
}

bool SaveFolder::IsInPlace() const { return !isAside && (!mark || mark->IsInPlace()); }

FoundSave SaveFolder::Read() {
    FoundSave found(dataDirectory, *disk);
    if (outdated.empty()) replaced = std::move(found.replaced);  // else it is kept already, or still waits for that
    outdated.merge(found.outdated);
    return found;
}

void SaveFolder::Write(const ArchivedFiles& step) {
    if (!lock) lock = Lock::TryTake(LockBeside(dataDirectory));  // the disk was full or read-only
    if (!replaced.empty()) kept.Add(FilesOf(replaced));
    replaced.clear();
    ArchivedFiles files;
    for (const std::string& name : outdated) files[name] = "";
    for (const auto& [name, content] : step) files[name] = content;
    disk->Write(files);
    if (!mark) mark = Lock::TryTake(MarkIn(dataDirectory));
    outdated.clear();
}

std::string SaveFolder::ChangePlaces(const std::string& other) {
    fs::create_directories(kept.folder);
    const std::string name = kept.NewName(), place = kept.folder + name;
    fs::rename(other, place);
    mark.reset();  // some network disks move no folder in which a file is open
    try {
        disk->ChangePlaces(place);
    } catch (...) {
        isAside = !fs::exists(dataDirectory);
        fs::rename(place, other);
        throw;
    }
    // They have changed places, whatever becomes of this; the next step tries again.
    Guard(nullptr, "save", [&] { mark = Lock::TryTake(MarkIn(dataDirectory)); });
    return name;
}
