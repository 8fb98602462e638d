#include "tools/local_server/publish.h"
#include "engine/base/value.h"
#include "engine/system/files.h"
#include "game/data/program/resource_version.h"
#include "game/online/update/zip_utility.h"
#include "game/save/scramble.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <filesystem>
#include <sstream>

namespace fs = std::filesystem;

// As the game reads downloaded files: their lines end with carriage returns only.
static std::string Scramble(std::string text) {
    std::ranges::replace(text, '\n', '\r');
    for (std::size_t i = 0; i < text.size(); ++i) text[i] = ScrambleTextChar(text[i], i);
    return text;
}

// Games read only the files that came with them, or a copy of one for their region.
static void CheckName(const fs::path& name) {
    const fs::path own = *name.begin() / name.filename();
    if (own == ResourceVersion::settings) throw std::runtime_error(name.string() + " comes with the program only");
    if (own == "texts/manifest.txt" || !fs::exists("assets" / own))
        throw std::runtime_error(name.string() +
                                 " is read by no game: new rows belong into a file that is there already");
}

// The games would go on with their own rows.
static void CheckJson(const std::string& name, const std::string& text) {
    const std::string own = ReadFile("assets/" + name).value_or("{}");
    std::vector<std::string> missing;
    try {
        const Value copy = ParseJson(text);
        const auto* rows = copy.Get<Value::Map>();
        if (!rows) ThrowBadData("expected a map");
        ForEach(ParseJson(own), {name}, [&](const std::string& key, const Value&, const Place&) {
            if (!rows->Find(key)) missing.push_back(key);
        });
    } catch (const std::exception& error) {
        throw std::runtime_error(name + ": " + error.what());
    }
    if (!missing.empty()) throw std::runtime_error(fmt::format("{} lacks {}", name, fmt::join(missing, ", ")));
}

// One line for each major number. Older versions go: the new package has all that differs.
static void List(const std::string& file, const std::string& version) {
    const std::string start = fmt::format("data{}:", version.substr(0, version.find('.')));
    std::string list;
    std::istringstream old(ReadFile(file).value_or(""));
    for (std::string line; old >> line;)
        if (!line.starts_with(start)) list += line + '\n';
    WriteFile(file, list + start + version + '\n');
}

std::vector<std::string> Publish(const std::string& serverFolder, const std::string& newAssets,
                                 const std::string& version, const std::string& password) {
    if (const VersionInfo own = VersionInfo::Of("assets"); !own.MayBecome(version))
        throw std::runtime_error(fmt::format("{} can't follow {}, the version of our own data", version, own.text));
    if (!fs::is_directory(newAssets)) throw std::runtime_error("there is no folder " + newAssets);
    const fs::path updates = fs::path(serverFolder) / "update", draft = updates / "draft";
    fs::remove_all(draft);
    WriteFile(draft / "version.txt", "version\nversion=" + version + '\n');
    std::vector<std::string> parts = {draft / "version.txt"}, changed;
    for (const std::string folder : {"tables", "texts", "timelines"}) {
        if (!fs::exists(newAssets + '/' + folder)) continue;
        for (const fs::path& file : fs::recursive_directory_iterator(newAssets + '/' + folder)) {
            const std::string name = file.lexically_relative(newAssets);
            if (file.extension() != ".json" && file.extension() != ".txt") continue;
            const auto text = ReadFile(file);
            if (text == ReadFile("assets/" + name)) continue;
            CheckName(name);
            if (file.extension() == ".json") CheckJson(name, *text);
            WriteFile(draft / name, Scramble(*text));
            changed.push_back(name);
        }
        if (fs::exists(draft / folder)) parts.push_back(draft / folder);
    }
    constexpr auto regions = "regions.txt";  // which region a country belongs to; it is read as it stands
    if (const auto text = ReadFile(newAssets + '/' + regions);
        text && text != ReadFile(std::string("assets/") + regions)) {
        WriteFile(draft / regions, *text);
        parts.push_back(draft / regions);
        changed.emplace_back(regions);
    }
    if (changed.empty()) throw std::runtime_error("nothing differs in " + newAssets);
    const std::string package = updates / (version + ".zip");
    if (!ZipUtility::Zip(parts, package + ".new", password)) throw std::runtime_error(package + " can't be packed");
    fs::rename(package + ".new", package);
    List(updates / "versions.txt", version);
    fs::remove_all(draft);
    return changed;
}
