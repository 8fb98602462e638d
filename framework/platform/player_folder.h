#pragma once

#include "framework/brindlekit.h"

#include <map>
#include <set>

namespace Brindlekit {

// A game that was saved under a name. It lasts until somebody who knows it says that it is replaced.
struct SavedGame {
    std::string name = {}, device = {}, version = {};
    double date = 0;
    Text data = {};  // none when it can't be read
};

// One player, on all his computers: a folder with what belongs to him. Each computer writes into its own part alone and
// reads all of them. So a folder that is kept alike on several computers never has a file that two have written.
// Disks can be slow, so all of this runs beside the game. It throws when something can't be written.
// The disk may be away. Then the folder isn't there, and nobody must write where it is usually mounted.
class PlayerFolder {
public:
    PlayerFolder(std::string place, std::string computer, std::string computerName);

    struct Player {
        std::string id = {}, name = {};
    };
    Player Owner() const;                      // without id when it isn't there
    void Make(const std::string& name) const;  // for who has that name, unless it is somebody's already
    // Throws when it isn't there, or not this owner's. None: anybody's will do.
    Player Open(const Text& owner = {}) const;

    std::vector<SavedGame> Games() const;
    void Save(const std::string& name, const std::string& data, double date) const;  // replaces that of this computer
    // Without data it is deleted.
    void Replace(const std::string& name, const Text& data, double date, const std::vector<SavedGame>& games) const;
    // Texts that begin with a number, as a game that was played for so many seconds: "3600|...". Of those of all computers
    // the highest number counts, and is never replaced by a lower one. Damaged ones don't count.
    using Check = std::function<bool(const std::string& text)>;                 // none: all are whole
    std::map<std::string, std::string> Texts(const Check& isWhole = {}) const;  // by key
    void WriteText(const std::string& key, const std::string& text, double date, const Check& isWhole = {}) const;

    void Achieve(const std::string& achievement, double date) const;
    std::set<std::string> Achievements() const;

    // Scores. The smaller one counts on the boards in `lowerIsBetter`.
    void Submit(const std::string& board, std::int64_t score, const std::string& day, const Json& lowerIsBetter) const;
    std::vector<Board> Boards(const std::string& today, const std::string& weekAgo, const Json& lowerIsBetter) const;

private:
    struct Saved;
    bool HasBelongedTo(const std::string& owner) const;
    std::vector<std::string> Files(const std::string& name) const;  // of all computers
    std::string FileOf(const std::string& name) const;
    static std::optional<Saved> Read(const std::string& file);
    std::vector<Saved> ReadAll(const std::string& folder) const;  // of all computers
    void Write(const std::string& file, Saved saved) const;

    const std::string place, own, computerName;
};

}
