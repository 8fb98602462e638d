#pragma once

#include <cstdint>
#include <optional>
#include <string>

struct zip;

// Assets that came from elsewhere: a ZIP with folders like those of assets/.
class AssetBundle {
public:
    AssetBundle(std::string bytes, std::uint32_t checksum);  // throws when it is damaged; the checksum is a CRC-32
    AssetBundle(const AssetBundle&) = delete;
    ~AssetBundle();

    std::optional<std::string> LoadText(const std::string& asset) const;  // none when it is not there

private:
    const std::string bytes;
    zip* archive;
};
