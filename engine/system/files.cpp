#include "engine/system/files.h"

#include <fcntl.h>
#include <stdio.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <system_error>

namespace fs = std::filesystem;

std::optional<std::string> ReadFile(const std::string& path) {
    errno = 0;
    std::ifstream file(path, std::ios::binary);
    const int error = errno;
    if (!file && (error == ENOENT || error == ENOTDIR)) return {};  // asking later would be too late: others write, too
    if (!file) throw std::system_error(error, std::generic_category(), path);
    return std::string(std::istreambuf_iterator<char>(file), {});
}

static int Fill(const std::string& path, std::string_view content, DiskWrite when) {  // returns the error, or 0
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) return errno;
    int error = 0;
    while (error == 0 && !content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written > 0) content.remove_prefix(written);
        else if (errno != EINTR) error = errno;
    }
    if (error == 0 && when == DiskWrite::Now && fdatasync(file) != 0) error = errno;
    if (close(file) != 0 && error == 0) error = errno;
    return error;
}

void WriteFile(const std::string& path, std::string_view content, DiskWrite when) {
    try {
        return WriteInFolder(path, content, when);
    } catch (const std::system_error& error) {
        if (error.code() != std::errc::no_such_file_or_directory) throw;
    }
    fs::create_directories(fs::path(path).parent_path());
    WriteInFolder(path, content, when);
}

void WriteInFolder(const std::string& path, std::string_view content, DiskWrite when) {
    const std::string fresh = path + ".new";
    int error = Fill(fresh, content, when);
    if (error == 0 && rename(fresh.c_str(), path.c_str()) != 0) error = errno;
    if (error == 0) return;
    unlink(fresh.c_str());  // it may be what fills the disk
    throw std::system_error(error, std::generic_category(), path);
}

bool IsStill(const std::string& path, int handle) {
    struct stat now, then;
    if (stat(path.c_str(), &now) != 0) return errno != ENOENT && errno != ENOTDIR;
    return fstat(handle, &then) != 0 || (now.st_ino == then.st_ino && now.st_dev == then.st_dev);
}

bool IsFullOrReadOnly(const std::error_code& error) {
    const int code = error.value();
    return code == ENOSPC || code == EDQUOT || code == EFBIG || code == EROFS;
}

TemporaryFolder::TemporaryFolder(const std::string& in) : path(in + "/lumbrook-XXXXXX") {
    if (!mkdtemp(path.data())) throw std::system_error(errno, std::generic_category(), path);
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    fs::remove_all(path, ignored);
}

void SyncDisk(const std::string& folder) {
    const int handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const int error = handle < 0 || syncfs(handle) != 0 ? errno : 0;
    if (handle >= 0) close(handle);
    if (error != 0) throw std::system_error(error, std::generic_category(), folder);
}

static fs::path AsideOf(const std::string& folder) {
    return (fs::path(folder) / "").parent_path().concat(".aside");  // with or without a slash at its end
}

void SwapFolders(const std::string& one, const std::string& other) {
    if (renameat2(AT_FDCWD, one.c_str(), AT_FDCWD, other.c_str(), RENAME_EXCHANGE) == 0) return;
    const fs::path aside = AsideOf(other);
    fs::rename(other, aside);
    try {
        fs::rename(one, other);
    } catch (...) {
        fs::rename(aside, other);
        throw;
    }
    std::error_code failed;  // then the next start finds it
    fs::rename(aside, one, failed);
}

void EndSwap(const std::string& other, const std::string& spare) {
    const fs::path aside = AsideOf(other);
    if (fs::exists(aside)) fs::rename(aside, fs::exists(other) ? spare : other);
}
