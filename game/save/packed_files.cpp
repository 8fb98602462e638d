#include "game/save/packed_files.h"
#include "game/save/payload.h"

// The archive is a row of records, by pairs: the name of a file, then its content. Each starts with its length.
using Length = std::int32_t;

static void AddRecord(std::string& archive, const std::string& record) {
    archive += ToBytes(static_cast<Length>(record.size())) + record;
}

static std::string TakeRecord(std::string_view& archive) {
    if (archive.size() < sizeof(Length)) ThrowBadData("the archive is damaged");
    const auto length = WholeNumber<Length>(std::string(archive.substr(0, sizeof(Length))));
    archive.remove_prefix(sizeof(Length));
    if (length < 0 || static_cast<std::size_t>(length) > archive.size()) ThrowBadData("the archive is damaged");
    const std::string record(archive.substr(0, length));
    archive.remove_prefix(length);
    return record;
}

std::string PackFiles(const ArchivedFiles& files) {
    std::string archive;
    for (const auto& [name, content] : files) {
        AddRecord(archive, name);
        AddRecord(archive, content);
    }
    return archive;
}

ArchivedFiles UnpackFiles(std::string_view archive) {
    ArchivedFiles files;
    while (!archive.empty()) {
        const std::string name = TakeRecord(archive);
        files[name] = TakeRecord(archive);
    }
    return files;
}

std::uint32_t Checksum(std::string_view bytes) {
    std::uint32_t sum = 2166136261;
    for (const char each : bytes) sum = (sum ^ static_cast<std::uint8_t>(each)) * 16777619;
    return sum;
}
