#include "engine/picture/picture_cache.h"
#include "engine/base/assets.h"
#include "engine/base/user_folders.h"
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
    const std::string home = HomeFolder();
    return UserFolder("XDG_CACHE_HOME", home.empty() ? fs::temp_directory_path().string() : home + "/.cache");
}

static std::optional<std::string> Read(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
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

PictureCache::PictureCache() : folder(PictureCacheFolder()), built(Service<Assets>().Path("../build/pictures")) {}

bool PictureCache::Has(const std::string& name) const {
    return fs::exists(fs::path(built) / name) || fs::exists(fs::path(folder) / name);
}

std::optional<std::string> PictureCache::Load(const std::string& name) const {
    auto content = Read(fs::path(built) / name);
    return content ? content : Read(fs::path(folder) / name);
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
    if (!files) {
        files.emplace();
        for (const auto& each : fs::directory_iterator(folder, ignored)) files->insert(each.path().filename());
    }
    const std::string subject = name.substr(0, name.rfind('-') + 1);
    for (auto old = files->lower_bound(subject); old != files->end() && old->starts_with(subject);) {
        fs::remove(fs::path(folder) / *old, ignored);
        old = files->erase(old);
    }
    const fs::path part = fs::path(folder) / (name + ".part");  // so that nobody takes half a picture for a whole one
    std::ofstream(part, std::ios::binary) << packed;
    fs::rename(part, fs::path(folder) / name, ignored);
    files->insert(name);
}

}

std::string PictureCacheFolder() { return Workshop::CacheFolder() / "lumbrook" / "pictures"; }
