#pragma once

#include "game/save/save_files.h"

class DiskWriter;

// What lies in the folder of a save, whichever game has written it. Nearly all names that older games gave to files have a
// character that some disks refuse.
class FoundSave {
public:
    FoundSave(const std::string& folder, DiskWriter& disk);

    SavedValues values;
    std::set<std::string> missing;   // keys that are listed, but can't be read
    bool areOld;                     // by an older game, so all is to be written anew
    std::set<std::string> outdated;  // files with names that only older games gave; they go then
    SavedValues replaced;            // of ours, by the save of an older game
    bool isListWrong = false;

private:
    // The first version of a file of which `read` can make something.
    std::optional<std::string> ReadVersions(const std::string& name,
                                            std::optional<std::string> (*read)(const std::string& content)) const;
    bool AreOld(const std::set<std::string>& names) const;
    void ReadValues(const std::set<std::string>& names);
    void FindMissing(const std::set<std::string>& names);
    void FindReplaced();

    const std::string folder;
    DiskWriter& disk;
};
