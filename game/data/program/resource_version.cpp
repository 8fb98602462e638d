#include "game/data/program/resource_version.h"
#include "engine/base/assets.h"
#include "engine/system/application.h"
#include "engine/system/files.h"
#include "game/data/program/region_variants.h"
#include "game/data/tables/sectioned_text.h"
#include "game/save/keyed_value.h"

#include <fmt/format.h>

#include <filesystem>

static constexpr auto versionFile = "version.txt";

void VersionInfo::Parse(const std::string& version) {
    text = version;
    const std::size_t point = std::min(version.find('.'), version.size());
    const std::size_t end = std::min(version.find('.', point + 1), version.size());
    major = Shortcuts::Parse<int>(version.substr(0, point));
    minor = point < end ? Shortcuts::Parse<int>(version.substr(point + 1, end - point - 1)) : 0;
}

static VersionInfo ReadVersion(const JsonField& file) {
    VersionInfo version;
    version.Parse(file.Get("version").Get("version").ToStringValue());
    return version;
}

void ResourceVersion::SetUp() {
    builtIn = current = ReadVersion(LoadJsonFromResources(versionFile));
    VersionInfo downloaded = ReadVersion(LoadJsonFromFile(get_CacheDir() + versionFile));
    if (builtIn.HasVersion() && downloaded.major == builtIn.major && downloaded > builtIn) {
        current = downloaded;
        current.hasUpdate = true;
    }
    for (const char* folder : {"tables", "texts"}) Service<Assets>().Forget(folder);
    Service<Assets>().replacement = [this](const std::string& path) {
        const bool mayDiffer = path.starts_with("tables/") || path.starts_with("texts/");
        return mayDiffer ? ReadReplacement(path) : std::nullopt;
    };
}

// In one step, as an import of a save does. Another version inside would be loaded again at every start.
void ResourceVersion::PutInForce(const std::string& folder) {
    if (const VersionInfo found = ReadVersion(LoadJsonFromFile(folder + versionFile)); found != latest)
        throw std::runtime_error(fmt::format("this is version {}, not {}", found.text, latest.text));
    std::filesystem::create_directories(get_CacheDir());
    SyncDisk(folder);
    SwapFolders(folder, get_CacheDir());
    SetUp();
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

std::optional<std::string> ResourceVersion::ReadReplacement(const std::string& path) {
    const std::string variant = RegionVariants::InsertVariant(path);
    if (current.hasUpdate)
        for (const std::string& each : {variant, path})
            if (auto text = ReadDownloadedText("current/" + each)) return text;
    if (variant != path && Service<Assets>().Has(variant)) return Service<Assets>().LoadText(variant);
    return {};
}

std::string ResourceVersion::LoadText(const std::string& path) {
    const auto text = Service<ResourceVersion>().ReadReplacement(path);
    return text ? *text : Service<Assets>().LoadText(path);
}

std::optional<std::string> ResourceVersion::ReadDownloadedText(const std::string& path) {
    auto text = ReadFile(get_DownloadDir() + path);
    if (!text) return {};
    std::erase(*text, '\n');
    for (std::size_t i = 0; i < text->size(); ++i) (*text)[i] = SaveStore::DecodeDownloaded((*text)[i], i);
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
    const auto text = ReadFile(path);
    return text ? ParseSettings(path, *text) : JsonField();
}

JsonField ResourceVersion::LoadJsonFile(const std::string& name) {
    const auto text = ReadDownloadedText(name + ".json");
    return text ? ParseSettings(name, *text) : JsonField();
}
