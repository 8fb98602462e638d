#pragma once

#include "framework/brindlekit.h"

#include <map>

namespace Brindlekit {

// The account that a player has with this platform, on all of his computers: his name, what he has achieved, his best
// scores, and texts that travel, such as a copy of his game. All of it lies in a folder that he chooses when he first
// signs in; see Place. That may be on a disk that sleeps, so answers can take seconds, or on one that isn't there.
class BRINDLEKIT PlayerAccount {
public:
    using Done = std::function<void(bool success)>;
    static PlayerAccount& Instance();

    // Without the cloud, texts stay where they are. The others happen by themselves: a sign-in that asks nothing, and a load
    // after each sign-in.
    void Initialise(bool withCloud, bool signIn, bool loadCloud);
    std::function<void()> onInitialised;

    // When the place goes, so does he. He is signed in again as soon as it is back.
    std::function<void()> onReturned;

    // Whoever asks while one is running hears how it ends. The player is asked for the place only if he has pressed a button.
    void SignIn(bool loadCloud, bool hasPressed, Done done);
    void SignOut();
    bool IsSignedIn() const;
    std::string PlayerId() const;  // empty while nobody is signed in
    std::string PlayerName() const;
    std::string Place() const;  // the folder, also while its disk isn't there; empty: none was chosen

    // Texts that begin with how long somebody has played: "3600|...". Of those on all computers the longest game counts.
    std::string GetText(const std::string& key) const;              // as it was last loaded
    void SetText(const std::string& key, const std::string& text);  // on the way with the next save
    // Texts for which this is false don't count. It runs beside the game. None: all of them do.
    std::function<bool(const std::string& text)> isWhole;
    void LoadCloud();
    void SaveCloud();  // never over a longer game
    Done onCloudLoaded, onCloudSaved;

    void Unlock(const std::string& achievement, Done done);
    bool IsUnlocked(const std::string& achievement) const;  // since he is signed in
    void ShowAchievements();

    // Scores are the best ever.
    struct Score {
        std::string userId = {};
        std::int64_t value = 0;
    };
    struct User {
        std::string id = {}, name = {};
    };
    void SubmitScore(const std::string& leaderboard, std::int64_t score, Done done);
    void ShowLeaderboard(const std::string& leaderboard);  // empty: all of them
    void LoadScores(const std::string& leaderboard,
                    std::function<void(bool success, const std::vector<Score>& scores)> done);
    void LoadUsers(const std::vector<std::string>& ids, std::function<void(const std::vector<User>& users)> done);

private:
    bool hasCloud = false;
    std::map<std::string, std::string> texts, unsaved;
};

}
