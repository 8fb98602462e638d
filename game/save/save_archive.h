#pragma once

#include <optional>
#include <set>
#include <string>

// A whole save as one text, for another machine.
class SaveArchive {
public:
    static std::optional<std::string> ExportAll(const std::set<std::string>& without = {});
    // Replaces everything but the keys in `own` or, when the archive is damaged or does not fit on the disk, nothing, and
    // returns false. Without `reload` the store stays empty and off until the next start of the game.
    [[nodiscard]] static bool ImportAll(std::string_view archive, bool reload, const std::set<std::string>& own = {});
    // What an archive has under this key; none when it isn't whole, either.
    static std::optional<std::string> ReadFrom(std::string_view archive, const std::string& key);
};
