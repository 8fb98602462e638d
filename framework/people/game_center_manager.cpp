#include "framework/game_center_manager.h"
#include "framework/core/border.h"
#include "framework/core/kit.h"
#include "framework/platform/players.h"
#include "framework/toolkit.h"
#include "framework/tools_manager.h"

#include <algorithm>

namespace Brindlekit {

using Told = GameCenterManagerDelegate;
using Method = void (Told::*)(const Json&);

GameCenterManager& GameCenterManager::shareM() { return Shared<GameCenterManager>(); }

static Json Result(int code, const std::string& message) { return {{"Code", code}, {"Msg", message}}; }

void GameCenterManager::authPlayer() {
    const auto success = [](const char* message, const PlayerFolder::Player& player) -> Json {
        return {{"Code", 200}, {"Msg", message}, {"UserID", player.id}, {"UserName", player.name}, {"Email", ""}};
    };
    Players& players = Shared<Players>();
    if (players.player) {
        LogDebug("GameCenter已授权！本地判断，授权每个生命周期只会授权一次");
        Tell(delegate, &Told::loginGameCenterDidCompleteWithDic, success("验证授权成功", *players.player));
        return;
    }
    players.Authenticate(true, [=, this](const std::optional<Error>& error, const PlayerFolder::Player& player) {
        if (error) Log("授权失败: " + error->description);
        Tell(delegate, &Told::loginGameCenterDidCompleteWithDic,
             error ? Result(-1, error->description) : success("登录成功", player));
    });
}

// What needs a player tells when there is none.
bool GameCenterManager::IsAuthenticated(const std::function<void(const Json&)>& tell) {
    if (Shared<Players>().player) return true;
    const std::string reason = "没有授权，无法获取更多信息";
    LogDebug(reason);
    tell(Result(-2, reason));
    return false;
}
bool GameCenterManager::IsAuthenticated(Method told) {
    return IsAuthenticated([=, this](const Json& result) { Tell(delegate, told, result); });
}

// Scores.
void GameCenterManager::saveHighScoreWithLeaderboardId(const std::string& leaderboardId, std::int64_t score) {
    if (!Shared<Players>().player) return;
    Shared<Players>().Submit(leaderboardId, score, [this](const std::optional<Error>& error, auto) {
        Tell(delegate, &Told::uploadHighScoreDidCompleteWithDic,
             error ? Result(-1, error->description) : Result(200, "上传成功"));
    });
}

void GameCenterManager::ShowSystomGameCenterWithLeaderboardId(const std::string& leaderboardId, int time) {
    if (!Shared<Players>().player) {
        LogDebug("没有授权，无法获取展示中心");
        return;
    }
    Shared<Players>().Boards([=, this](const std::optional<Error>&, std::vector<Board> boards) {
        if (!leaderboardId.empty()) {
            std::erase_if(boards, [&](const Board& each) { return each.leaderboardId != leaderboardId; });
            if (boards.empty()) boards.push_back({.leaderboardId = leaderboardId});
        }
        Unitls::getRootViewController()->ShowBoards(boards, time >= 0 && time <= 2 ? time : 2,
                                                    Once([this] { Tell(delegate, &Told::systomGameCenterDidClose); }));
    });
}

static std::optional<std::int64_t> ScoreOf(const Board& board, int time) {
    return time == 0 ? board.today : time == 1 ? board.thisWeek : board.ever;
}

static Json ScoreEntry(const char* idKey, const Board& board, std::int64_t score) {
    const auto& player = Shared<Players>().player;  // may have signed out meanwhile
    return {{idKey, board.leaderboardId},
            {"DisplayName", player ? player->name : ""},
            {"DisplayScore", dw_FormatAmountByMoneyNum(static_cast<double>(score), NumberStyle::Decimal)},
            {"RawScore", score},
            {"DisplayRank", "1"},  // nobody else is on these boards
            {"Rank", 1}};
}

void GameCenterManager::HighScores(const std::string& leaderboardId, std::function<void(const Board&)> done) {
    Shared<Players>().Boards([=](const std::optional<Error>& error, const std::vector<Board>& boards) {
        LogDebug(error ? "请求分数失败 error = " + error->description : "请求分数成功");
        if (error) return;
        const auto found = std::ranges::find(boards, leaderboardId, &Board::leaderboardId);
        done(found == boards.end() ? Board() : *found);
    });
}

void GameCenterManager::downLoadHighScoreWithTime(int time, const std::string& leaderboardId, int) {
    if (!IsAuthenticated(&Told::downLoadHighScoreDidCompleteWithDic)) return;
    HighScores(leaderboardId, [=, this](const Board& board) {
        Json entries = Json::array();
        const auto score = ScoreOf(board, time);
        if (score) entries.push_back(ScoreEntry("leaderboardIdentifier", board, *score));
        Tell(delegate, &Told::downLoadHighScoreDidCompleteWithDic,
             Json{{"Code", 200}, {"Data", entries}, {"rankBoardID", score ? board.leaderboardId : ""}});
    });
}

void GameCenterManager::downLoadHighScoreWithTime(int time, const std::string& leaderboardId) {
    if (!IsAuthenticated(&Told::downLoadHighScoreDidCompleteWithDic)) return;
    HighScores(leaderboardId, [=, this](const Board& board) {
        const auto score = ScoreOf(board, time);
        Tell(delegate, &Told::downLoadHighScoreDidCompleteWithDic,
             score ? ScoreEntry("LeaderboardIdentifier", board, *score) : Json::object());
    });
}

// Saved games.
static Json Records(const Players::Games& games) {
    Json records = Json::array();
    for (const SavedGame& each : games) {
        const Date date{std::chrono::duration_cast<Date::duration>(std::chrono::duration<double>(each.date))};
        records.push_back({{"name", each.name},
                           {"deviceName", each.device},
                           {"modifyDate", dw_stringWithDate(date, dw_ymdHmsFormat)},
                           {"data", each.data && IsUtf8(*each.data) ? *each.data : ""}});
    }
    return records;
}

static Json Outcome(const std::optional<Error>& error, const char* success) {
    return error ? Result(error->code, error->description) : Result(200, success);
}

void GameCenterManager::uploadAcriveWithDataStr(const std::string& data, const std::string& name) {
    if (!IsAuthenticated(&Told::upLoadArchiveDidCompleteWithDic)) return;
    Shared<Players>().Save(name, data, [this](const std::optional<Error>& error, auto) {
        LogDebug(error ? "上传存档失败" : "上传存档成功");
        Tell(delegate, &Told::upLoadArchiveDidCompleteWithDic, Outcome(error, "上传存档成功"));
    });
}

void GameCenterManager::fetchAllSavedGames() {
    Shared<Players>().FetchGames([this](const std::optional<Error>& error, const Players::Games& games) {
        mySavedGames = std::make_shared<const Players::Games>(games);
        LogDebug(error ? "下载存档失败" : "下载存档成功");
        Json result = Outcome(error, "获取存档成功");
        if (!error) result["Data"] = Records(games);
        Tell(delegate, &Told::downLoadArchiveDidCompleteWithDic, result);
    });
}

void GameCenterManager::loadSaveData(const std::string& name) {
    const auto tell = [this, name](const Json& result) {
        Tell(delegate, &Told::downLoadOneArchiveDidCompleteWithDic, result, name);
    };
    if (!IsAuthenticated(tell)) return;
    Shared<Players>().FetchGames([=, this](const std::optional<Error>& error, const Players::Games& games) {
        mySavedGames = std::make_shared<const Players::Games>(games);
        if (error) {
            LogDebug("下载存档失败");
            tell(Result(error->code, error->description));
            return;
        }
        bool isFound = false;
        for (const SavedGame& each : games) {
            if (each.name != name) continue;
            isFound = true;
            if (each.data)
                tell({{"Code", 200}, {"Msg", "获取存档成功"}, {"Data", IsUtf8(*each.data) ? *each.data : ""}});
            else tell(Result(-1, "下载存档失败"));
        }
        LogDebug(isFound ? "下载存档成功" : "下载存档失败：未找到对应名称的存档");
        if (!isFound) tell({{"Code", 200}, {"Msg", "未找到对应名称的存档"}, {"Data", ""}});
    });
}

void GameCenterManager::deleteSavedGamesWithName(const std::string& name) {
    Shared<Players>().Delete(name, [this](const std::optional<Error>& error, auto) {
        LogDebug(error ? "删除存档失败" : "删除存档成功");
        Tell(delegate, &Told::deleteArchiveDidCompleteWithDic, Outcome(error, "删除存档成功"));
    });
}

void GameCenterManager::resolveConflictingSavedGames(const std::string& data, const std::string& name) {
    const Players::Games conflict = mySavedGames ? *mySavedGames : Players::Games();
    Shared<Players>().Resolve(name, data, conflict,
                              [this](const std::optional<Error>& error, const Players::Games& games) {
                                  LogDebug(error ? "解决存档冲突失败" : "解决存档冲突成功");
                                  Json result = Outcome(error, "解决存档冲突成功");
                                  if (!error) result["Data"] = Records(games);
                                  Tell(delegate, &Told::resolveConflictingOfArchiveDidCompleteWithDic, result);
                              });
}

}
