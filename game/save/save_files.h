#pragma once

#include "game/save/packed_files.h"
#include "game/save/payload.h"

#include <map>
#include <optional>
#include <set>

// How a save lies on the disk: a file for each value, and two lists of their keys, which tell whether all are there.

// No key has a file of such a name. Both hold the same.
constexpr auto indexName = ".index", backupIndexName = ".index_backup";
constexpr char keySeparator = '|';

std::string JoinKeys(const std::set<std::string>& keys);
std::set<std::string> KeysIn(const std::string& indexText);

// Characters that some disks refuse in names, or that no name of ours has.
bool HasRefused(const std::string& text);
bool IsKey(const std::string& key);

std::string ToFile(std::string_view bytes);
std::optional<std::string> FromFile(const std::string& content);  // none when it is damaged

// A whole save. What is missing is only listed: the game asks about it.
ArchivedFiles FilesOf(const SavedValues& values, std::set<std::string> missing = {});
