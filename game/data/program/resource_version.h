#pragma once

#include "engine/base/services.h"
#include "engine/base/signal.h"
#include "game/data/tables/json_field.h"
#include "game/save/saved_value.h"

#include <atomic>
#include <optional>

// The version of a set of data files: "2.10" is newer than "2.9".
struct VersionInfo {
    std::string text = "0.0";
    int major = 0, minor = 0;
    bool hasUpdate = false;  // these files were downloaded

    static VersionInfo Of(const std::string& folder);  // of the data that lie there, as their version.txt tells it
    void Parse(const std::string& version);
    // Whether a server may bring this one, and whether it may stand in a path. One far ahead would lock out all later ones.
    bool MayBecome(const std::string& version) const;
    bool HasVersion() const { return major != 0 || minor != 0; }
    auto operator<=>(const VersionInfo& other) const {
        return std::pair(major, minor) <=> std::pair(other.major, other.minor);
    }
    bool operator==(const VersionInfo& other) const { return (*this <=> other) == 0; }
};

// How far a download is.
struct ProgressInfo {
    float progress = 0;                                 // 0 to 1
    std::uint64_t downloadedBytes = 0, totalBytes = 0;  // 0: nobody knows
    int partIndex = 1, partCount = 1;

    float Percent() const { return progress * 100; }
    float DownloadedMegabytes() const { return static_cast<float>(downloadedBytes) / (1 << 20); }
};

// What a server tells of a newer game.
struct ResponseInfo {
    std::string text1, text2, text3;
};

class UpdateState;

// Tables and texts come with the game, and newer ones can be downloaded. They count while their major number is that of
// the built-in ones and their minor number is higher; so a new build never meets data of an old one. Their rows lie over the
// built-in ones, so nothing that the game needs can go missing.
class ResourceVersion {
public:
    // Has the addresses of servers, so it never comes from one.
    static constexpr auto settings = "tables/app_settings.json";

    // After Assets, and again when newer files are in place: from here on Assets gives the copy that counts.
    void SetUp();

    static const VersionInfo& get_BuiltIn() { return Service<ResourceVersion>().builtIn; }
    static const VersionInfo& get_Current() { return Service<ResourceVersion>().current; }
    // The one that a server has, once it was asked.
    static VersionInfo& get_Latest() { return Service<ResourceVersion>().latest; }

    // Looks for newer files and puts them in place; then the game has to begin anew. How it ended is told once. All that
    // asks a server is written in game/online/update.
    enum Result {
        Updated,
        NoNetwork,
        NoVersion,  // of our own
        NothingListed,
        IsOlder,
        IsNewest,
        DownloadFailed,
        UnpackingFailed,
        MergingFailed,
        Cancelled
    };
    static void CheckForUpdate(const std::function<void(int code)>& done,
                               const std::function<void(float share)>& progress);
    static void Cancel() { Service<ResourceVersion>().isCancelled = true; }  // a check that runs ends as soon as it can
    // The same in small steps, one for each newer version, while the game runs on. Only texts change at once.
    static void StartUpdate(std::shared_ptr<UpdateState> state);
    Signal<const std::string&> onNewFile;  // "tables/achievements.json", for whoever can read it anew meanwhile

    // Gets the package of a version that the player wants, and keeps it. There is never more than one.
    enum Status { Kept, NoAnswer, NotKept, Stopped };
    using Progress = std::function<void(const ProgressInfo& info)>;
    static void Download(const std::string& version, const std::string& address,
                         const std::function<void(int status)>& done, const Progress& progress);
    static void CancelDownload() { Service<ResourceVersion>().isPackageCancelled = true; }
    static std::optional<std::string> GetPackageVersion();
    static void ClearPackages();

    // Of the program itself: none is known.
    static void CheckAppUpdate(const std::function<void(const ResponseInfo*)>& done) { done(nullptr); }

    // The steps of both updates.
    static void FetchVersionList(const std::function<void(const std::vector<VersionInfo>& oldestFirst)>& done);
    static void FetchFirstVersion(const std::function<void(const VersionInfo& version)>& done);
    static void DownloadPackage(const VersionInfo& version, const std::function<void(int code)>& done,
                                const Progress& progress);
    static void UnpackPackage(const std::string& file, const std::function<void(int code)>& done);
    static void UnpackPart(int part, const std::string& file, const std::function<void(int code)>& done);
    // A new set, if it is that of get_Latest. Throws when it isn't whole; then the old one counts.
    void PutInForce(const std::string& folder);
    static void Complete(const std::function<void(int code)>& done, int code);
    static void RemoveLeftovers();
    static void ReportFailure(int code);
    static void ReportSuccess(const std::string& how, const std::string& before);

    std::atomic<bool> isCancelled = false, isPackageCancelled = false;

    static std::string get_DownloadDir();
    static std::string get_CacheDir();        // the downloaded files that count
    static std::string get_UnpackDir();       // a new set, until it takes their place
    static std::string get_MergeDir();        // a new set that is put together from parts
    static std::string GetPartDir(int part);  // where one of these parts lies
    static std::string PackageFile(const VersionInfo& version);
    static std::string get_PackageDir();             // packages that nobody has unpacked
    static std::string get_TempFile();               // one on its way
    SavedValue<std::string> packageName{"package"};  // the version of the one that is kept

    // The downloaded or regional copy if there is one, else the game's own.
    static std::string LoadText(const std::string& path);
    // None when there is no such file. Downloaded ones are scrambled like saves, with line breaks anywhere.
    static std::optional<std::string> ReadDownloadedText(const std::string& path);

    // Settings: JSON when they begin with {, otherwise sections of key=value lines. Empty when there are none.
    static JsonField LoadJsonFromResources(const std::string& path);
    static JsonField LoadJsonFromFile(const std::string& path);
    static JsonField LoadJsonFile(const std::string& name);  // a downloaded one, by its path without .json

private:
    static std::string OwnFile(const std::string& path);  // the player's region may have another one
    std::optional<std::string> ReadNewer(const std::string& path) const;

    VersionInfo builtIn, current, latest;
};
