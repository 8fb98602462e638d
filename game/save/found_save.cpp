#include "game/save/found_save.h"
#include "engine/system/files.h"
#include "game/save/disk_writer.h"
#include "game/save/scramble.h"

#include <algorithm>
#include <filesystem>

namespace fs = std::filesystem;

FoundSave::FoundSave(const std::string& folder, DiskWriter& disk) : folder(folder), disk(disk) {
    const std::set<std::string> names = disk.Names();
    areOld = isListWrong = AreOld(names);
    ReadValues(names);
    FindMissing(names);
    FindReplaced();
}

static std::optional<std::string> TextOf(const std::string& content) {
    return content.empty() ? std::nullopt : std::optional(content);
}

std::optional<std::string> FoundSave::ReadVersions(
    const std::string& name, std::optional<std::string> (*read)(const std::string& content)) const {
    if (const auto waiting = disk.FindWaiting(name)) return read(*waiting);
    std::optional<std::string> found;
    for (const char* version : DiskWriter::versions) {
        if (found) break;
        const std::string key = HasRefused(name) ? KeyForArchivedName(name) : KeyForFileName(name);
        Guard(nullptr, "save " + (name.starts_with('.') ? name : key), [&] {
            const auto file = ReadFile(folder + '/' + name + version);
            if (file && !file->empty() && !(found = read(*file))) ThrowBadData("the file is damaged");
        });
    }
    return found;
}

// Where an older game was started since, as a player without any save, its few files lie among ours, and don't count.
static bool AreMostlyOld(const std::set<std::string>& names, std::size_t all) {
    return 2 * static_cast<std::size_t>(std::ranges::count_if(names, HasRefused)) > all;
}

bool FoundSave::AreOld(const std::set<std::string>& names) const {
    if (AreMostlyOld(names, names.size())) return true;
    // Or an older save was copied over this one, and brought its list along.
    const std::string list = ReadVersions(indexName, &TextOf).value_or("");
    std::set<std::string> listed;  // files, as an older game calls them
    for (const std::string& key : KeysIn(list))
        if (const std::string name = ArchivedNameForKey(key); names.contains(name)) listed.insert(name);
    return AreMostlyOld(listed, 1 + std::ranges::count(list, keySeparator));
}

// A program that keeps folders alike on several computers leaves "coins (conflicted copy)" or "coins.sync-conflict-2027".
static bool IsConflictCopy(const std::string& name, const std::set<std::string>& all) {
    const std::size_t end = name.find_first_of(" .(");
    return end != std::string::npos && all.contains(name.substr(0, end));
}

void FoundSave::ReadValues(const std::set<std::string>& names) {
    for (const std::string& name : names) {
        const std::string key = areOld ? KeyForArchivedName(name) : KeyForFileName(name);
        if (areOld && !name.starts_with('.')) outdated.insert(name);
        if (!IsKey(key) || IsConflictCopy(name, names)) continue;
        auto bytes = ReadVersions(name, &FromFile);
        std::error_code failed;  // then it isn't
        if (!bytes && areOld && fs::file_size(fs::path(folder) / name, failed) == 0)
            bytes = "";  // so they wrote what is empty in an import
        if (bytes) values[key] = *bytes;
    }
}

void FoundSave::FindMissing(const std::set<std::string>& names) {
    std::optional<std::set<std::string>> listed;  // in both lists: one may be damaged, or an older version
    for (const char* index : {indexName, backupIndexName}) {
        const auto found = ReadVersions(index, &TextOf);
        if (!found) continue;
        const std::set<std::string> keys = KeysIn(*found);
        if (listed) std::erase_if(*listed, [&](const std::string& key) { return !keys.contains(key); });
        else listed = keys;
    }
    for (const std::string& key : listed.value_or(std::set<std::string>())) {
        if (values.contains(key)) continue;
        // An older game that was started since lists its own files, and ours as it reads their names.
        if (areOld || !names.contains(ArchivedNameForKey(key))) missing.insert(key);
        else isListWrong = true;
    }
}

// Where an older game's save takes the place of one of ours, that one is kept.
void FoundSave::FindReplaced() {
    bool isCertain = false;  // some names can be read either way
    for (const std::string& name : outdated) {
        if (HasRefused(name)) continue;
        const auto bytes = ReadVersions(name, &FromFile);
        if (!bytes) continue;
        replaced[KeyForFileName(name)] = *bytes;
        isCertain |= HasRefused(KeyForArchivedName(name));
    }
    if (!isCertain) replaced.clear();
}
