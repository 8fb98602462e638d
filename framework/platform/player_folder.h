#pragma once

#include "framework/brindlekit.h"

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
class PlayerFolder {
public:
    PlayerFolder(std::string place, std::string computer, std::string computerName);

    struct Player {
        std::string id = {}, name = {};
    };
    Player Open(const std::string& name) const;  // makes it, for who has that name, when it isn't there

    std::vector<SavedGame> Games() const;
    void Save(const std::string& name, const std::string& data, double date) const;  // replaces that of this computer
    void Replace(const std::string& name, const Text& data, double date,
                 const std::vector<SavedGame>& games) const;  // none:
                                                              // it is deleted
    // Scores. The smaller one counts on the boards in `lowerIsBetter`.
    void Submit(const std::string& board, std::int64_t score, const std::string& day, const Json& lowerIsBetter) const;
    std::vector<Board> Boards(const std::string& today, const std::string& weekAgo, const Json& lowerIsBetter) const;

private:
    struct Saved;
    std::vector<std::string> Files(const std::string& name) const;  // of all computers
    std::string FileOf(const std::string& name) const;
    static std::optional<Saved> Read(const std::string& file);
    void Write(Saved saved) const;

    const std::string place, own, computerName;
};

}
