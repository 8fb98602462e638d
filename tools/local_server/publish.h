#pragma once

#include <string>
#include <vector>

// Packs the tables, texts and timelines of a folder like assets/ that differ from the game's own, and makes them the newest
// version for all builds with the same major number. Returns which files these are. Throws when players would lose
// something: rows that the game has, or all later versions to one that is far ahead.
//     Publish("build/server", "build/new_assets", "1.1", password);
std::vector<std::string> Publish(const std::string& serverFolder, const std::string& newAssets,
                                 const std::string& version, const std::string& password);
