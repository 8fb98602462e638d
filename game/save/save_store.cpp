#include "game/save/save_store.h"
#include "engine/system/files.h"
#include "game/save/draft_folder.h"
#include "game/save/save_files.h"
#include "game/save/save_folder.h"
#include "game/save/save_step.h"
#include "game/save/scramble.h"

#include <fmt/format.h>

#include <ranges>

SaveStore::Incomplete::Incomplete(std::size_t missing, std::size_t all)
    : runtime_error(fmt::format("{} of the {} files of the saved game are missing or can't be read.", missing, all)),
      missing(missing),
      all(all) {}

SaveStore::SaveStore(const std::string& dataDirectory, bool withoutMissing)
    : folder(std::make_unique<SaveFolder>(dataDirectory)) {
    ReadAll();
    if (!missing.empty() && !withoutMissing) throw Incomplete(missing.size(), missing.size() + values.size());
    if (!missing.empty()) indexDirty = true;
    unsaved.merge(missing);  // what is left of their files goes
}

SaveStore::~SaveStore() = default;

void SaveStore::Close() {
    SaveStore& store = Service<SaveStore>();
    FlushIndex();
    Protect();
    store.folder->Close();
}

bool SaveStore::HasFolder() {
    if (isReplaced || folder->IsInPlace()) return true;
    unsaved = {};
    indexDirty = false;
    LoseFolder();
    return false;
}

void SaveStore::LoseFolder() {
    trouble = Trouble::FolderIsGone;
    WaitForNextStart();
    onLoss.Send();
}

bool SaveStore::WriteBytes(const std::string& key, std::string_view bytes) {
    SaveStore& store = Service<SaveStore>();
    if (!store.savingEnabled || store.isProtected) return false;
    if (!IsKey(key)) throw std::invalid_argument(fmt::format("\"{}\" can be no key of the save", key));

    store.indexDirty |= store.values.insert_or_assign(key, std::string(bytes)).second;
    store.unsaved.insert(key);
    if (readListener) readListener(key);  // whoever writes or deletes it knows it, too
    return SaveStep::IsOpen() || store.WriteUnsaved();
}

static bool IsFull(const std::exception& error) {
    const auto* system = dynamic_cast<const std::system_error*>(&error);
    return system && IsFullOrReadOnly(system->code()) && system->code() != std::errc::read_only_file_system;
}

// As one step, so after a failure all that follows waits with the rest until there is room.
bool SaveStore::WriteUnsaved() {
    if (isProtected || !HasFolder()) return false;
    if (unsaved.empty()) return true;
    ArchivedFiles files;
    for (const std::string& key : unsaved) {
        const auto value = values.find(key);
        files[FileNameForKey(key)] = value == values.end() ? "" : ToFile(value->second);
    }
    if (indexDirty) files[indexName] = files[backupIndexName] = IndexText();
    try {
        folder->Write(files);
    } catch (const std::exception& error) {
        const Trouble now = IsFull(error) ? Trouble::DiskIsFull : Trouble::DiskFails;
        if (std::exchange(trouble, now) != Trouble::None) return false;
        LogMistake(nullptr, "save", error);
        onFailure.Send();
        return false;
    }
    unsaved.clear();
    indexDirty = false;
    trouble = Trouble::None;
    return true;
}

std::optional<std::string> SaveStore::ReadBytes(const std::string& key) {
    if (readListener) readListener(key);
    const SavedValues& values = Service<SaveStore>().values;
    const auto value = values.find(key);
    return value == values.end() || value->second.empty() ? std::nullopt : std::optional(value->second);
}

std::set<std::string> SaveStore::GetKeys() {
    const auto keys = std::views::keys(Service<SaveStore>().values);
    return {keys.begin(), keys.end()};
}

std::vector<std::string> SaveStore::GetKeysFrom(const std::string& start) {
    const SavedValues& values = Service<SaveStore>().values;
    std::vector<std::string> keys;
    for (auto value = values.lower_bound(start); value != values.end() && value->first.starts_with(start); ++value)
        keys.push_back(value->first);
    return keys;
}

void SaveStore::Delete(const std::string& key) {
    SaveStore& store = Service<SaveStore>();
    if (readListener) readListener(key);
    if (store.isProtected || (store.isReplaced && !store.savingEnabled) || store.values.erase(key) == 0) return;
    store.indexDirty = true;
    store.unsaved.insert(key);
    if (!SaveStep::IsOpen()) store.WriteUnsaved();
}

std::string SaveStore::IndexText() const {
    std::set<std::string> keys = missing;
    for (const auto& [key, bytes] : values) keys.insert(key);
    return JoinKeys(keys);
}

void SaveStore::FlushIndex() { Service<SaveStore>().WriteUnsaved(); }

void SaveStore::LoadIndex() {
    FlushIndex();
    Service<SaveStore>().ReadAll();
}

void SaveStore::ReadAll() {
    FoundSave found = folder->Read();
    for (const std::string& key : unsaved) {
        found.missing.erase(key);
        if (const auto value = values.find(key); value != values.end()) found.values[key] = value->second;
        else found.values.erase(key);
    }
    values = std::move(found.values);
    missing = std::move(found.missing);
    indexDirty |= found.isListWrong;
    if (!found.areOld) return;
    for (const auto& [key, bytes] : values) unsaved.insert(key);  // all is written anew
}

void SaveStore::ReplaceAll(const SavedValues& all) {
    SaveStore& store = Service<SaveStore>();
    if (store.isProtected) throw std::runtime_error("a newer version of the game owns this save");
    const DraftFolder fresh(store.folder->dataDirectory + ".new");
    fresh.Fill(FilesOf(all));
    const std::string kept = store.ChangePlaces(fresh.path);
    Kept().DropOldest(kept);
}

std::string SaveStore::ChangePlaces(const std::string& other) {
    FlushIndex();
    if (!unsaved.empty()) throw std::runtime_error("the disk is full");
    std::string kept;
    try {
        kept = folder->ChangePlaces(other);
    } catch (...) {
        if (!folder->IsInPlace()) LoseFolder();
        throw;
    }
    values.clear();
    missing.clear();
    indexDirty = false;
    return kept;
}

bool SaveStore::BringBack(const std::string& kept) {
    SaveStore& store = Service<SaveStore>();
    const bool done = Guard(nullptr, "kept save", [&] { store.ChangePlaces(Kept().folder + kept); });
    if (done) store.WaitForNextStart();
    return done;
}

const KeptSaves& SaveStore::Kept() { return Service<SaveStore>().folder->kept; }

void SaveStore::WaitForNextStart() {
    savingEnabled = false;
    isReplaced = true;
}
