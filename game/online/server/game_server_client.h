#pragma once

#include "game/data/tables/json_field.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

enum class ReplyKind {
    Other = 0,  // all went well, or the server names another reason
    NetworkFailed = 2,
    SessionRejected = 3,
    RequestRejected = 4
};

struct LoginRequest {
    std::string markId;
    int loginType = 0;
    std::string displayName, iconAddress;
};

struct GoodsItem {
    std::string id;
    int price = 0;
    std::string name, info;
};

struct RankRecord {
    std::int64_t score = 0;
    std::string userId;
    int rank = 0;
};

// What the server calls the shop from which a game came.
class ChannelCodes {
public:
    static int GetCode(int loginType);  // of whom the player signs in with, if that counts; 0: nobody knows it
};

// Asks the game's server for the player who is signed in. Without one, only Login and RequestActivities go out. Its section
// in config.json names another server than the publisher's, if there is one.
class GameServerClient {
public:
    using Text = std::function<void(const std::string&)>;
    using Failed = std::function<void(ReplyKind)>;

    static void RequestActivities(std::function<void(const JsonField&)> done);  // empty: there is no answer

    static void Login(const LoginRequest& request, Text success, Text failure);  // brings the user's id
    // Brings the archive that counts: that of the server if it is newer, else nothing; "0" where nobody has any.
    static void SyncArchive(const std::string& archive, std::int64_t localVersion, Text success, Failed failure);
    static void UploadArchiveStream(const std::string& bytes, std::int64_t version, Text success, Failed failure);
    static void Heartbeat(Text success, Failed failure);
    static void GetGoodsList(std::function<void(const std::vector<GoodsItem>&)> success,
                             std::function<void(ReplyKind, const std::string&)> failure);
    static void UploadScore(const std::string& rankingId, int score, const std::string& info,
                            std::function<void(bool)> done);
    static void GetUserRank(const std::string& rankingId, std::function<void(const std::optional<RankRecord>&)> done);

    // None without a server or a player.
    static std::optional<std::string> BuildWebPageUrl(const std::string& page, bool withinGame);

    static struct ServerCaller Caller(int timeoutSeconds = 0);
};
