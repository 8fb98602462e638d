#include "engine/base/log.h"
#include "game/online/update/zip_utility.h"

#include <zip.h>

#include <stdexcept>

namespace fs = std::filesystem;

static constexpr zip_uint32_t compression = 6;  // of 9

namespace {
class Packer {
public:
    Packer(const std::string& file, std::string password, ZipCallback* callback)
        : password(std::move(password)),
          callback(callback) {
        int error = 0;
        archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error);
        if (!archive) throw std::runtime_error(file + " cannot be written");
    }
    Packer(const Packer&) = delete;
    ~Packer() { zip_discard(archive); }

    bool Add(const fs::path& path, const std::string& parent) {
        if (fs::is_directory(path)) return AddFolder(path, parent);
        return fs::is_regular_file(path) && AddFile(path, parent);
    }
    void Finish() {  // only now is anything read and written
        if (zip_close(archive) != 0) throw std::runtime_error(zip_strerror(archive));
        archive = nullptr;
    }

private:
    bool AddFile(const fs::path& path, const std::string& parent) {
        const ZipEntry entry = {.name = parent + path.filename().string(), .size = fs::file_size(path)};
        if (callback && !callback->OnPreZip(entry)) return true;
        const bool isDone = Guard(nullptr, "packing a file", [&] {
            zip_source_t* source = zip_source_file(archive, path.c_str(), 0, 0);
            const zip_int64_t index =
                zip_file_add(archive, entry.name.c_str(), source, ZIP_FL_ENC_UTF_8 | ZIP_FL_OVERWRITE);
            if (index < 0) zip_source_free(source);
            Check(index >= 0);
            const auto place = static_cast<zip_uint64_t>(index);
            Check(zip_set_file_compression(archive, place, ZIP_CM_DEFLATE, compression) == 0);
            if (!password.empty())
                Check(zip_file_set_encryption(archive, place, ZIP_EM_AES_256, password.c_str()) == 0);
        });
        if (isDone && callback) callback->OnPostZip(entry);
        return isDone;
    }

    // Its files come before its folders.
    bool AddFolder(const fs::path& path, const std::string& parent) {
        const ZipEntry entry = {.name = parent + path.filename().string() + '/'};
        if (callback && !callback->OnPreZip(entry)) return true;
        const bool isDone = Guard(nullptr, "packing a folder",
                                  [&] { Check(zip_dir_add(archive, entry.name.c_str(), ZIP_FL_ENC_UTF_8) >= 0); });
        if (!isDone) return false;
        for (const fs::directory_entry& each : fs::directory_iterator(path))
            if (each.is_regular_file() && !AddFile(each, entry.name)) return false;
        for (const fs::directory_entry& each : fs::directory_iterator(path))
            if (each.is_directory() && !AddFolder(each, entry.name)) return false;
        if (callback) callback->OnPostZip(entry);
        return true;
    }

    void Check(bool isFine) const {
        if (!isFine) throw std::runtime_error(zip_strerror(archive));
    }

    zip_t* archive = nullptr;
    const std::string password;
    ZipCallback* const callback;
};
}

static bool Pack(const std::vector<std::string>& paths, const std::string& archive, const std::string& password,
                 ZipCallback* callback) {
    Packer packer(archive, password, callback);
    bool isAllIn = true;
    for (const std::string& each : paths) isAllIn = isAllIn && packer.Add(each, "");
    packer.Finish();
    return isAllIn;
}

bool ZipUtility::Zip(const std::vector<std::string>& paths, const std::string& archive, const std::string& password,
                     ZipCallback* callback) {
    bool result = false;
    if (!paths.empty() && !archive.empty())
        Guard(nullptr, "packing", [&] { result = Pack(paths, archive, password, callback); });
    if (callback) callback->OnFinished(result);
    return result;
}
