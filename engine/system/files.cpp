#include "engine/system/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <fstream>
#include <system_error>

[[noreturn]] static void Throw(const std::string& path) {
    throw std::system_error(errno, std::generic_category(), path);
}

std::optional<std::string> ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file && !std::filesystem::exists(path)) return {};
    std::string content(std::istreambuf_iterator<char>(file), {});
    if (!file) Throw(path);
    return content;
}

void WriteFile(const std::string& path, std::string_view content) {
    const std::string fresh = path + ".new";
    if (const auto folder = std::filesystem::path(path).parent_path(); !folder.empty())
        std::filesystem::create_directories(folder);
    const int file = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) Throw(fresh);
    bool good = true;
    while (good && !content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        good = written >= 0 || errno == EINTR;
        if (written > 0) content.remove_prefix(written);
    }
    good = good && fdatasync(file) == 0;  // the content must be on the disk before its name
    good = close(file) == 0 && good;
    if (!good || rename(fresh.c_str(), path.c_str()) != 0) Throw(path);
}
