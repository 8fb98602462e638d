#include "engine/system/asset_bundle.h"

#include <zip.h>
#include <zlib.h>

#include <stdexcept>

static std::uint32_t Checksum(const std::string& bytes) {
    return static_cast<std::uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

AssetBundle::AssetBundle(std::string content, std::uint32_t checksum) : bytes(std::move(content)) {
    if (Checksum(bytes) != checksum) throw std::runtime_error("it has another checksum");
    zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr);
    archive = zip_open_from_source(source, ZIP_RDONLY, nullptr);
    if (archive) return;
    zip_source_free(source);
    throw std::runtime_error("it is no ZIP");
}

AssetBundle::~AssetBundle() { zip_discard(archive); }

std::optional<std::string> AssetBundle::LoadText(const std::string& asset) const {
    zip_file_t* file = zip_fopen(archive, asset.c_str(), 0);
    if (!file) return {};
    std::string text;
    char part[4096];
    zip_int64_t size = 0;
    while ((size = zip_fread(file, part, sizeof part)) > 0) text.append(part, size);
    zip_fclose(file);
    if (size < 0) throw std::runtime_error(asset + " is damaged");
    return text;
}
