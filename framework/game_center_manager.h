#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

struct SavedGame;

// Hears {"Code": 200, "Msg", ...}; -1 when it failed, -2 when nobody is signed in.
class BRINDLEKIT GameCenterManagerDelegate {
public:
    virtual ~GameCenterManagerDelegate() = default;
    virtual void loginGameCenterDidCompleteWithDic(const Json&) {}
    virtual void uploadHighScoreDidCompleteWithDic(const Json&) {}
    virtual void downLoadHighScoreDidCompleteWithDic(const Json&) {}
    virtual void systomGameCenterDidClose() {}
    virtual void upLoadArchiveDidCompleteWithDic(const Json&) {}
    virtual void downLoadArchiveDidCompleteWithDic(const Json&) {}
    virtual void downLoadOneArchiveDidCompleteWithDic(const Json&, const std::string& /*name*/) {}
    virtual void deleteArchiveDidCompleteWithDic(const Json&) {}
    virtual void resolveConflictingOfArchiveDidCompleteWithDic(const Json&) {}
};

// The player's scores and saved games, which he can take along to other computers.
class BRINDLEKIT GameCenterManager {
public:
    static GameCenterManager& shareM();

    void authPlayer();

    // `time`: 0 today, 1 this week, 2 ever; anything else is ever, too.
    void saveHighScoreWithLeaderboardId(const std::string& leaderboardId, std::int64_t score);
    void ShowSystomGameCenterWithLeaderboardId(const std::string& leaderboardId, int time);  // none: all boards
    void downLoadHighScoreWithTime(int time, const std::string& leaderboardId, int count);
    void downLoadHighScoreWithTime(int time, const std::string& leaderboardId);

    // Two computers can each have a game of the same name. That is a conflict until somebody resolves it.
    void uploadAcriveWithDataStr(const std::string& data, const std::string& name);
    void fetchAllSavedGames();
    void loadSaveData(const std::string& name);
    void deleteSavedGamesWithName(const std::string& name);
    void resolveConflictingSavedGames(const std::string& data, const std::string& name);

    std::weak_ptr<GameCenterManagerDelegate> delegate;

private:
    bool IsAuthenticated(const std::function<void(const Json&)>& tell);
    bool IsAuthenticated(void (GameCenterManagerDelegate::*told)(const Json&));
    void HighScores(const std::string& leaderboardId, std::function<void(const Board&)> done);

    std::shared_ptr<const std::vector<SavedGame>> mySavedGames;  // as they were last fetched
};

}
