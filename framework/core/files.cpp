#include "framework/core/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <fstream>
#include <system_error>

namespace Brindlekit {

std::optional<std::string> ReadWhole(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) return {};
    try {
        return std::string(std::istreambuf_iterator<char>(stream), {});
    } catch (const std::ios_base::failure&) {  // a folder, or a broken disk
        return {};
    }
}

static int Fill(const std::string& file, std::string_view content) {  // returns the error, or 0
    const int handle = open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (handle < 0) return errno;
    int error = 0;
    while (error == 0 && !content.empty()) {
        const ssize_t written = write(handle, content.data(), content.size());
        if (written > 0) content.remove_prefix(static_cast<std::size_t>(written));
        else if (errno != EINTR) error = errno;
    }
    if (error == 0 && fdatasync(handle) != 0) error = errno;
    if (close(handle) != 0 && error == 0) error = errno;
    return error;
}

void WriteWhole(const std::string& file, const std::string& content) {
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    const std::string fresh = file + ".new";
    int error = Fill(fresh, content);
    if (error == 0 && rename(fresh.c_str(), file.c_str()) != 0) error = errno;
    if (error == 0) return;
    unlink(fresh.c_str());
    throw std::system_error(error, std::generic_category(), file);
}

}
