#pragma once

#include "engine/base/services.h"
#include "game/data/tables/json_field.h"
#include "game/save/saved_value.h"

#include <optional>

// The version of a set of data files: "2.10" is newer than "2.9".
struct VersionInfo {
    std::string text = "0.0";
    int major = 0, minor = 0;
    bool hasUpdate = false;  // these files were downloaded

    void Parse(const std::string& version);
    bool HasVersion() const { return major != 0 || minor != 0; }
    auto operator<=>(const VersionInfo& other) const {
        return std::pair(major, minor) <=> std::pair(other.major, other.minor);
    }
    bool operator==(const VersionInfo& other) const { return (*this <=> other) == 0; }
};

// Tables and texts come with the game, and newer ones can be downloaded. They count while their major number is that of
// the built-in ones and their minor number is higher; so a new build never meets data of an old one.
class ResourceVersion {
public:
    // After Assets, and again when newer files are in place: from here on Assets gives the copy that counts.
    void SetUp();

    static const VersionInfo& get_BuiltIn() { return Service<ResourceVersion>().builtIn; }
    static const VersionInfo& get_Current() { return Service<ResourceVersion>().current; }
    // The one that a server has, once it was asked.
    static VersionInfo& get_Latest() { return Service<ResourceVersion>().latest; }

    // Looks for newer files and puts them in place. How it ended is told once: with `updated`, or with any other number.
    using Progress = std::function<void(float share)>;
    static constexpr int updated = 0, isNewest = 5;
    static void CheckForUpdate(const std::function<void(int code)>& done, const Progress& progress);
    static void Cancel() { Service<ResourceVersion>().isCancelled = true; }  // a check that runs ends as soon as it can
    // Gets the package of a version that the player wants.
    using ByteProgress = std::function<void(std::uint64_t bytes, std::uint64_t allBytes, float share)>;
    static void Download(const std::string& version, const std::string& address,
                         const std::function<void(bool ok)>& done, const ByteProgress& progress);
    // Whoever can ask a server fills these in. Until then nothing is new, and nothing can be fetched.
    std::function<decltype(CheckForUpdate)> findNewer;
    std::function<decltype(Download)> fetch;
    bool isCancelled = false;

    static std::string get_DownloadDir();
    static std::string get_CacheDir();               // the downloaded files that count
    static std::string get_UnpackDir();              // a new set, until it takes their place
    static std::string get_MergeDir();               // one that is put together from parts,
    static std::string GetPartDir(int part);         // which lie here
    static std::string get_PackageDir();             // packages that nobody has unpacked
    static std::string get_TempFile();               // one on its way
    SavedValue<std::string> packageName{"package"};  // the version of the one that is kept

    // The downloaded or regional copy if there is one, else the game's own. Tables and texts come like this by themselves.
    static std::string LoadText(const std::string& path);
    // None when there is no such file. Downloaded ones are scrambled like saves, with line breaks anywhere.
    static std::optional<std::string> ReadDownloadedText(const std::string& path);

    // Settings: JSON when they begin with {, otherwise sections of key=value lines. Empty when there are none.
    static JsonField LoadJsonFromResources(const std::string& path);
    static JsonField LoadJsonFromFile(const std::string& path);
    static JsonField LoadJsonFile(const std::string& name);  // a downloaded one, by its path without .json

private:
    std::optional<std::string> ReadReplacement(const std::string& path);

    VersionInfo builtIn, current, latest;
};
