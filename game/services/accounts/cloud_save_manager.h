#pragma once

#include "framework/player_account.h"
#include "game/data/player/counter.h"
#include "game/data/tables/data_table.h"
#include "game/save/saved_value.h"

#include <deque>

// What the player can achieve on his account: tables/awards.json. Counting completes it, or whoever knows its key.
struct AwardRow : ConfigRow {
    static constexpr auto nothing = Counter(-1);

    std::string name;         // text key
    std::string description;  // text key; {}: threshold
    Counter event = nothing;
    float threshold = 0;
    int comparison = 0;  // of the total: 1 <=, 2 >, 3 <, 4 =, anything else >=
    std::string platformId;
};

struct LeaderboardRow : ConfigRow {  // tables/leaderboards.json
    std::string name;                // text key
    int hero = 0;                    // whose name it takes; 0: nobody's
    bool lowerIsBetter = false;
    std::string platformId;
};

struct LeaderboardEntry {
    std::string userId = {};
    std::string userName = {};  // only when profiles were asked for
    std::int64_t score = 0;
    bool isLocalPlayer = false;
};

// The player's account: he signs in once, and his game has a copy outside its own folder, his best scores a board, and his
// achievements a place. What happens while nobody is signed in waits in the save. The account lies in a folder of his; see
// framework/player_account.h. Nothing here waits for it, and without a sign-in nothing is asked or written.
class CloudSaveManager {
public:
    using Done = std::function<void(bool success)>;  // may be none, here and below

    void SetUp();  // after the library

    // The question where the folder lies comes only when the player has pressed a button for it.
    enum class Place { Ask, Remembered };
    // Silent: nobody waits for the answer, which may stay away.
    static void SignIn(bool silent, Done done, Place place = Place::Ask);
    static bool IsSignedIn();
    static void SignOut();
    static std::optional<std::string> GetPlayerId();  // none while nobody is signed in
    static std::optional<std::string> GetPlayerName();

    // The copy of the game. Of two games the one that was played longer counts.
    enum class Upload { Failed, NotSignedIn, Done, CloudIsAhead };
    static void UploadSave(std::function<void(Upload)> done, bool signInFirst);
    // Nothing is taken when the player no longer wants it by then.
    static void DownloadSave(Done done, bool signInFirst, std::function<bool()> isWanted = {});
    static std::int64_t GetCloudPlayTime();           // seconds, of the copy as it was last seen
    static bool CanTakeCopy();                        // false when a newer Lumbrook wrote it
    static bool IsWhole(const std::string& archive);  // in any thread

    // An archive takes the place of the save, which is kept: see SaveStore::GetKept. Then the game has to end, and until then
    // nothing is saved. A failure changes nothing.
    struct Applied {
        bool success = false;
        std::string message = {};  // for the log
    };
    static Applied ApplyDownloadedSave(const std::string& archive);
    static Applied ImportArchiveBytes(const std::string& bytes);
    static std::int64_t ParseArchiveHeader(const std::string& archive, std::size_t& start);  // play time; start 0: none
    static constexpr auto resetMarker = "reset";  // an archive that empties the save

    // Achievements.
    static void LoadAchievementTable();
    static void CheckAchievements(Counter event, float value);  // whenever a total has grown
    static void CompleteAchievement(const std::string& key) { ReportAchievementProgress(key, 100); }
    static void ReportAchievementProgress(const std::string& key, float progress);
    static void ShowAchievements();

    // Leaderboards.
    static void LoadLeaderboardTable();
    static void SubmitScore(const std::string& key, std::int64_t score, Done done);
    static void ShowLeaderboards(Done done);
    static void ShowLeaderboard(const std::string& key, Done done);
    using Entries = std::vector<LeaderboardEntry>;
    static void LoadLeaderboard(const std::string& key, std::function<void(bool success, const Entries&)> done,
                                bool withProfiles);
    static std::optional<std::int64_t> GetOwnScore() { return Service<CloudSaveManager>().ownScore; }  // as last loaded

    // Answers of the account.
    static void OnInitializeComplete();
    static void OnCloudLoadComplete(bool success);
    static void OnCloudSaveComplete(bool success);

private:
    static CloudSaveManager& Manager() { return Service<CloudSaveManager>(); }
    static Brindlekit::PlayerAccount& Account() { return Brindlekit::PlayerAccount::Instance(); }

    static void AfterInitialise();
    static void WatchSignIn(std::function<void()> giveUp);

    // Transfers come one after the other.
    using Transfer = std::function<void()>;
    void Queue(Transfer transfer);
    static void StartTransfer();
    void EndTransfer(std::function<void()> answer);
    static void StartUpload(std::function<void(Upload)> done);
    static void StartDownload(Done done, const std::function<bool()>& isWanted);
    static void UploadAtOnce();

    static void KeepProgressLocally(const std::string& key, float progress);
    static void KeepScoreLocally(const std::string& key, std::int64_t score);
    static void FlushLocalRecords();
    static Entries EntriesOf(const std::vector<Brindlekit::PlayerAccount::Score>& scores,
                             const std::vector<Brindlekit::PlayerAccount::User>& users);

    bool initialised = false, signInRunning = false;
    int signIns = 0;
    SavedValue<bool> firstLaunchPending{"account_first_launch", true};

    std::deque<Transfer> transfers;  // the first one runs
    int transfersStarted = 0;
    bool isUploadQueued = false;  // that nobody waits for
    Done pendingLoad, pendingSave;

    std::map<Counter, std::vector<const AwardRow*>> achievementIndex;
    SavedDictionary<std::string, float> localProgress{"account_progress"};
    SavedDictionary<std::string, std::int64_t> localScores{"account_scores"};
    std::optional<std::int64_t> ownScore;
};
