#include "game/save/save_archive.h"
#include "game/save/save_files.h"
#include "game/save/save_store.h"
#include "game/save/scramble.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>

std::optional<std::string> SaveArchive::ExportAll(const std::set<std::string>& without) {
    const SavedValues& values = SaveStore::GetValues();
    if (values.empty()) return {};
    Service<SaveStore>().beforeExport.Send();
    std::set<std::string> keys;
    std::ranges::set_difference(SaveStore::GetKeys(), without, std::inserter(keys, keys.end()));
    ArchivedFiles files;
    files[indexName] = JoinKeys(keys);
    for (const std::string& key : keys) files[ArchivedNameForKey(key)] = ToFile(values.at(key));
    return PackFiles(files);
}

// Throws unless it is whole.
static SavedValues ValuesIn(std::string_view archive) {
    const ArchivedFiles files = UnpackFiles(archive);
    const std::string* index = files.Find(indexName);
    if (!index) ThrowBadData("this is no archive");
    SavedValues values;
    for (const std::string& key : KeysIn(*index)) {
        const std::string* file = files.Find(ArchivedNameForKey(key));
        if (!file) ThrowBadData("the archive is cut short");
        const auto bytes = file->empty() ? "" : FromFile(*file);  // older games had lost some
        if (!bytes) ThrowBadData("the archive is damaged");
        values[key] = *bytes;
    }
    return values;
}

std::optional<std::string> SaveArchive::ReadFrom(std::string_view archive, const std::string& key) {
    try {
        const SavedValues values = ValuesIn(archive);
        const auto value = values.find(key);
        return value == values.end() || value->second.empty() ? std::nullopt : std::optional(value->second);
    } catch (const std::exception& error) {
        LogNote(fmt::format("Archive of a save: {}", error.what()));
        return {};
    }
}

bool SaveArchive::ImportAll(std::string_view archive, bool reload, const std::set<std::string>& own) {
    if (archive.empty()) return false;
    const bool done = Guard(nullptr, "import of a save", [&] {
        SavedValues all = ValuesIn(archive);
        const SavedValues& ours = SaveStore::GetValues();
        for (const std::string& key : own)
            if (const auto value = ours.find(key); value != ours.end()) all[key] = value->second;
            else all.erase(key);
        SaveStore::ReplaceAll(all);
    });
    if (done && reload) SaveStore::LoadIndex();
    if (done && !reload) Service<SaveStore>().WaitForNextStart();
    return done;
}
