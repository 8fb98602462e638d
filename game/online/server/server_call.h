#pragma once

#include "framework/brindlekit.h"
#include "game/online/handed_down.h"

// The signed calls to the game's server, which also speaks with the publisher's library. Each call is one row, and one
// function signs, sends and opens all of them. RequestManager and GameServerClient differ in what a ServerCaller says.
struct ServerCall {
    enum class Key { None, Secret, Session };

    const char* path;
    std::vector<std::string> fields = {};  // its own, in the order of their values
    bool isSession = false;                // it says who plays
    Key opens = Key::None;                 // the data of its answer
    const char* file = nullptr;            // a form then, which brings this file besides
};

namespace ServerCalls {
using enum ServerCall::Key;

inline const ServerCall configSync{"/api/Config/Sync", {"appVer", "lastVer"}, false, Secret};
inline const ServerCall goodsOfChannel{"/api/Goods/List", {"channel"}, false, Secret};
inline const ServerCall goodsOfPlayer{"/api/Goods/List", {}, true, Session};
inline const ServerCall activities{"/api/Activity/GetActivitiesWithChannel", {"channel", "language"}, false, Secret};
inline const ServerCall announcements{
    "/api/Anoncement/GameAnoncementsWithChannel", {"channel", "version", "language"}, false, Secret};
inline const ServerCall feedback{"/api/Feedback/Submit",
                                 {"msg", "contact", "documentinfo", "appVer", "device", "countryCode"}};
inline const ServerCall login{"/api/User/Login", {"markid", "type", "name", "icon"}};
inline const ServerCall heartbeat{"/api/User/Heartbeat", {}, true};
inline const ServerCall syncArchive{"/api/User/Sync", {"archive", "archiveVersion"}, true, Session};
inline const ServerCall uploadArchive{"/api/User/SyncStream", {"archiveVersion"}, true, Session, "archive"};
inline const ServerCall uploadScore{"/api/User/UploadScore", {"rankingid", "score", "info"}, true};
inline const ServerCall userRank{"/api/User/GetUserRank", {"rankingid"}, true};
}

std::string ServerError(int code);  // what the player is told

struct ServerAnswer {
    int code = 0;            // -1: none came that anybody can read
    std::string error = {};  // for the player; empty when all went well
    std::string text = {};   // the whole answer
    std::string data = {};   // what was encrypted in it; empty when it brings none

    bool IsOk() const { return error.empty(); }
};

struct ServerCaller {
    using Fields = Brindlekit::Json;
    using Values = std::vector<Fields>;
    using Done = std::function<void(const ServerAnswer&)>;

    std::string address = {};  // empty: there is no server
    HandedDown::GameKeys keys = {};
    HandedDown::User user = {};
    std::int64_t seconds = 0;  // since 1970
    std::vector<int> successes = {200};
    int timeoutSeconds = 0;  // 0: none

    bool HasKeys() const { return !keys.id.empty() && keys.secret.size() >= 8; }

    // Without an address or keys it fails at once, and nothing is sent.
    void Call(const ServerCall& call, const Values& own, Done done, const std::string& file = "") const;
    std::string PageAddress(const std::string& page) const;  // of a page for the user

    // Its parts.
    Fields Sign(const ServerCall& call, const Values& own, const std::string& nonce) const;
    Brindlekit::Text Open(const std::string& data, ServerCall::Key with) const;  // none when the key doesn't fit
};
