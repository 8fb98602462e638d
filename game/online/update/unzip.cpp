#include "engine/base/log.h"
#include "game/online/update/zip_utility.h"

#include <fmt/format.h>
#include <zip.h>

#include <fstream>
#include <iterator>
#include <memory>
#include <stdexcept>

namespace fs = std::filesystem;

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;

static bool End(UnzipCallback* callback, bool result) {
    if (callback) callback->OnFinished(result);
    return result;
}

// Where an entry belongs. `folder` has no links in its own path.
static fs::path PlaceOf(const std::string& name, const fs::path& folder) {
    const fs::path place = (folder / name).lexically_normal();
    const fs::path within = place.lexically_relative(folder);
    if (within.empty() || *within.begin() == "..") throw std::runtime_error(name + " leads out of the folder");
    if (fs::weakly_canonical(place.parent_path()) != place.parent_path())
        throw std::runtime_error(name + " leads through a link");
    return place;
}

namespace {
// What an archive may still fill, since a few bytes can unpack to any number.
struct FreeBytes {
    static constexpr std::int64_t block = 4096;  // of the disk: even an empty file takes one
    std::int64_t left = ZipUtility::largest;

    void Take(std::int64_t bytes) {
        left -= bytes;
        if (left < 0) throw std::runtime_error("the archive is too large");
    }
};
}

static void WriteEntry(zip_t* archive, zip_uint64_t index, const fs::path& place, FreeBytes& bytes,
                       UnzipCallback& listener) {
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> entry(zip_fopen_index(archive, index, 0), &zip_fclose);
    if (!entry) throw std::runtime_error(zip_strerror(archive));
    fs::create_directories(place.parent_path());
    fs::remove(place);  // what is there may be a link
    std::ofstream file(place, std::ios::binary);
    char buffer[1024];
    zip_int64_t size = 0;
    while (file && listener.GoesOn() && (size = zip_fread(entry.get(), buffer, sizeof buffer)) > 0) {
        bytes.Take(size);
        file.write(buffer, size);
    }
    if (size < 0) throw std::runtime_error(zip_file_strerror(entry.get()));
    file.close();
    if (!file) throw std::runtime_error(place.string() + " cannot be written");
}

static bool Unzip(zip_source_t* source, const std::string& folder, const std::string& password,
                  UnzipCallback* callback) {
    zip_error_t error;
    zip_error_init(&error);
    const Archive archive(source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr, &zip_discard);
    if (!archive) {
        const std::string reason = zip_error_strerror(&error);
        zip_source_free(source);
        throw std::runtime_error(reason);
    }
    if (!password.empty()) zip_set_default_password(archive.get(), password.c_str());
    fs::create_directories(folder);
    const fs::path root = fs::canonical(folder);
    UnzipCallback nobody;
    UnzipCallback& listener = callback ? *callback : nobody;
    FreeBytes bytes;
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive.get(), 0); ++i) {
        const auto index = static_cast<zip_uint64_t>(i);
        zip_stat_t facts;
        if (zip_stat_index(archive.get(), index, 0, &facts) != 0) throw std::runtime_error(zip_strerror(archive.get()));
        const ZipEntry entry = {.name = facts.name, .size = facts.size};
        if (entry.name.empty() || !listener.OnPreUnzip(entry)) continue;
        const bool isDone = Guard(nullptr, "unpacking", [&] {
            const bool isOpen = !entry.IsFolder() && facts.encryption_method == ZIP_EM_NONE;
            if (isOpen && !password.empty()) throw std::runtime_error(entry.name + " is not encrypted");
            bytes.Take(FreeBytes::block);
            const fs::path place = PlaceOf(entry.name, root);
            if (entry.IsFolder()) fs::create_directories(place);
            else WriteEntry(archive.get(), index, place, bytes, listener);
        });
        if (!isDone || !listener.GoesOn()) return End(callback, false);
        if (!entry.IsFolder()) listener.OnPostUnzip(entry);
    }
    return End(callback, true);
}

bool ZipUtility::UnzipFile(std::span<const char> bytes, const std::string& folder, const std::string& password,
                           UnzipCallback* callback) {
    if (bytes.empty() || folder.empty()) return End(callback, false);
    return Unzip(zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr), folder, password, callback);
}

bool ZipUtility::UnzipFile(std::istream* stream, const std::string& folder, const std::string& password,
                           UnzipCallback* callback) {
    if (!stream || folder.empty()) return End(callback, false);
    const std::string bytes(std::istreambuf_iterator<char>(*stream), {});  // the list of entries stands at the end
    return UnzipFile(std::span<const char>(bytes), folder, password, callback);
}

bool ZipUtility::UnzipFile(const fs::path& archive, const std::string& folder, const std::string& password,
                           UnzipCallback* callback) {
    if (archive.empty() || folder.empty()) return End(callback, false);
    bool result = false;
    const bool isArchive = Guard(nullptr, "unpacking", [&] {
        result = Unzip(zip_source_file_create(archive.c_str(), 0, 0, nullptr), folder, password, callback);
    });
    return isArchive ? result : End(callback, false);
}
