#pragma once

#include "game/save/packed_files.h"

#include <vector>

// What takes the place of a save leaves that one here, with the latest of those before. Kept saves lie beside its folder,
// each whole at any moment and called by its date: "2027-01-01 12.30.05".
class KeptSaves {
public:
    static constexpr std::size_t most = 10;  // each takes up to 3 MB

    explicit KeptSaves(const std::string& save) : folder(save + ".kept/"), draft(save + ".new") {}
    const std::string folder;

    std::vector<std::string> GetNames() const;  // the oldest first
    std::string NewName() const;
    void Add(const ArchivedFiles& save) const;  // throws when it can't
    void DropOldest(const std::string& latest) const;
    void RenameOld() const;  // those of older games

private:
    void Keep(const std::string& name, const ArchivedFiles& save) const;
    void Rename(const std::string& old) const;

    const std::string draft;
};
