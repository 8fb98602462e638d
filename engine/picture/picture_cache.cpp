#include "engine/picture/picture_cache.h"
#include "engine/picture/pictures.h"

#include <zlib.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>

namespace Workshop {

namespace fs = std::filesystem;

// A file holds the size of its content, then the packed content, which ends with a checksum of its own.
constexpr std::uint32_t largestContent = 64 << 20;

static fs::path CacheFolder() {
    if (const char* cache = std::getenv("XDG_CACHE_HOME"); cache && *cache) return cache;
    if (const char* home = std::getenv("HOME"); home && *home) return fs::path(home) / ".cache";
    return fs::temp_directory_path();
}

PictureCache::PictureCache() : folder(PictureCacheFolder()) {
    std::error_code ignored;
    for (const auto& each : fs::directory_iterator(folder, ignored)) files.insert(each.path().filename());
}

std::optional<std::string> PictureCache::Load(const std::string& name) const {
    std::ifstream file(fs::path(folder) / name, std::ios::binary);
    const std::string packed(std::istreambuf_iterator<char>(file), {});
    std::uint32_t size = 0;
    if (packed.size() < sizeof size) return {};
    std::memcpy(&size, packed.data(), sizeof size);
    if (size > largestContent) return {};
    std::string content(size, '\0');
    uLongf length = size;
    const int result = uncompress(reinterpret_cast<Bytef*>(content.data()), &length,
                                  reinterpret_cast<const Bytef*>(packed.data()) + sizeof size,
                                  static_cast<uLong>(packed.size() - sizeof size));
    if (result != Z_OK || length != size) return {};
    return content;
}

void PictureCache::Save(const std::string& name, const std::string& content) {
    const auto size = static_cast<std::uint32_t>(content.size());
    uLongf length = compressBound(size);
    std::string packed(sizeof size + length, '\0');
    std::memcpy(packed.data(), &size, sizeof size);
    compress2(reinterpret_cast<Bytef*>(packed.data()) + sizeof size, &length,
              reinterpret_cast<const Bytef*>(content.data()), size, Z_BEST_SPEED);
    packed.resize(sizeof size + length);

    std::error_code ignored;  // a full or read-only disk only costs time at the next start
    fs::create_directories(folder, ignored);
    const std::string subject = name.substr(0, name.rfind('-') + 1);
    for (auto old = files.lower_bound(subject); old != files.end() && old->starts_with(subject);) {
        fs::remove(fs::path(folder) / *old, ignored);
        old = files.erase(old);
    }
    std::ofstream(fs::path(folder) / name, std::ios::binary) << packed;
    files.insert(name);
}

}

std::string PictureCacheFolder() { return Workshop::CacheFolder() / "lumbrook" / "pictures"; }
