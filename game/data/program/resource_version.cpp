#include "game/data/program/resource_version.h"
#include "engine/base/assets.h"
#include "engine/system/application.h"
#include "engine/system/files.h"
#include "game/data/program/region_variants.h"
#include "game/data/tables/sectioned_text.h"
#include "game/save/keyed_value.h"
#include "game/save/scramble.h"

#include <fmt/format.h>

#include <filesystem>
#include <regex>

static constexpr auto versionFile = "version.txt";
static constexpr int farthest = 10'000;  // minor versions ahead

// A downloaded file that can't be read counts as missing, since the game has its own.
static std::optional<std::string> ReadIfPossible(const std::string& path) {
    std::optional<std::string> text;
    Guard(nullptr, "newer data", [&] { text = ReadFile(path); });
    return text;
}

void VersionInfo::Parse(const std::string& version) {
    text = version;
    const std::size_t point = std::min(version.find('.'), version.size());
    const std::size_t end = std::min(version.find('.', point + 1), version.size());
    major = Shortcuts::Parse<int>(version.substr(0, point));
    minor = point < end ? Shortcuts::Parse<int>(version.substr(point + 1, end - point - 1)) : 0;
}

bool VersionInfo::MayBecome(const std::string& version) const {
    static const std::regex known(R"(\d{1,9}\.\d{1,9})");
    if (!std::regex_match(version, known)) return false;
    VersionInfo next;
    next.Parse(version);
    return next.major == major && next.minor - minor <= farthest;
}

VersionInfo VersionInfo::Of(const std::string& folder) {
    VersionInfo version;
    version.Parse(
        ResourceVersion::LoadJsonFromFile(folder + '/' + versionFile).Get("version").Get("version").ToStringValue());
    return version;
}

void ResourceVersion::SetUp() {
    Guard(nullptr, "newer data", [] { EndSwap(get_CacheDir(), get_DownloadDir() + "replaced"); });
    builtIn = current = VersionInfo::Of(Service<Assets>().Path(""));
    const VersionInfo downloaded = VersionInfo::Of(get_CacheDir());
    if (builtIn.HasVersion() && downloaded > builtIn && builtIn.MayBecome(downloaded.text)) {
        current = downloaded;
        current.hasUpdate = true;
    }
    for (const char* folder : {"tables", "texts"}) Service<Assets>().Forget(folder);
    const auto mayDiffer = [](const std::string& path) {
        return path.starts_with("tables/") || path.starts_with("texts/");
    };
    Service<Assets>().standIn = [=](const std::string& path) { return mayDiffer(path) ? OwnFile(path) : path; };
    Service<Assets>().newer = [=, this](const std::string& path) {
        return mayDiffer(path) && path != settings ? ReadNewer(path) : std::nullopt;
    };
}

// In one step, as an import of a save does. Another version inside would be loaded again at every start.
void ResourceVersion::PutInForce(const std::string& folder) {
    if (const VersionInfo found = VersionInfo::Of(folder); found != latest)
        throw std::runtime_error(fmt::format("this is version {}, not {}", found.text, latest.text));
    std::filesystem::create_directories(get_CacheDir());
    SyncDisk(folder);
    SwapFolders(folder, get_CacheDir());
    SetUp();
    Service<RegionVariants>().Reload();
}

std::string ResourceVersion::get_DownloadDir() { return Application::PersistentPath() + "/resources/"; }
std::string ResourceVersion::get_CacheDir() { return get_DownloadDir() + "current/"; }
std::string ResourceVersion::get_UnpackDir() { return get_DownloadDir() + "unpacked/"; }
std::string ResourceVersion::get_MergeDir() { return get_DownloadDir() + "merged/"; }
std::string ResourceVersion::GetPartDir(int part) { return fmt::format("{}part{}/", get_DownloadDir(), part); }
std::string ResourceVersion::PackageFile(const VersionInfo& version) {
    return fmt::format("{}{}.{}.zip", get_DownloadDir(), version.major, version.minor);
}
std::string ResourceVersion::get_PackageDir() { return Application::PersistentPath() + "/packages/"; }
std::string ResourceVersion::get_TempFile() { return Application::PersistentPath() + "/package.part"; }

std::string ResourceVersion::OwnFile(const std::string& path) {
    const std::string variant = RegionVariants::InsertVariant(path);
    return Service<Assets>().Has(variant) ? variant : path;
}

std::optional<std::string> ResourceVersion::ReadNewer(const std::string& path) const {
    if (current.hasUpdate)
        for (const std::string& each : {RegionVariants::InsertVariant(path), path})
            if (auto text = ReadDownloadedText("current/" + each)) return text;
    return {};
}

std::string ResourceVersion::LoadText(const std::string& path) {
    const auto text = Service<ResourceVersion>().ReadNewer(path);
    return text ? *text : Service<Assets>().LoadText(OwnFile(path));
}

std::optional<std::string> ResourceVersion::ReadDownloadedText(const std::string& path) {
    auto text = ReadIfPossible(get_DownloadDir() + path);
    if (!text) return {};
    std::erase(*text, '\n');
    for (std::size_t i = 0; i < text->size(); ++i) (*text)[i] = DecodeDownloaded((*text)[i], i);
    return text;
}

static JsonField ParseSettings(const std::string& path, const std::string& text) {
    JsonField settings;
    Guard(nullptr, path,
          [&] { settings = JsonField(text.starts_with('{') ? ParseJson(text) : SectionedText::Parse(text)); });
    return settings;
}

JsonField ResourceVersion::LoadJsonFromResources(const std::string& path) {
    return Service<Assets>().Has(path) ? ParseSettings(path, Service<Assets>().LoadText(path)) : JsonField();
}

JsonField ResourceVersion::LoadJsonFromFile(const std::string& path) {
    const auto text = ReadIfPossible(path);
    return text ? ParseSettings(path, *text) : JsonField();
}

JsonField ResourceVersion::LoadJsonFile(const std::string& name) {
    const auto text = ReadDownloadedText(name + ".json");
    return text ? ParseSettings(name, *text) : JsonField();
}
