#pragma once

#include "engine/base/services.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

// Asks the game's server as the publisher's services in the game do. It keeps the session of its own login; a call that needs
// one fails before that.
class RequestManager {
public:
    enum Code { Success = 1, Failure = 2 };
    using Done = std::function<void(int code, const std::string& text)>;  // what was asked for, or what went wrong

    void SetUp();  // after Consent and HandedDown

    static void ConfigSync(Done done);
    static void GetGoodsList(int channel, Done done);
    static void GetActivities(const std::string& channel, const std::string& language, Done done);
    static void GetAnnouncements(const std::string& channel, const std::string& version, const std::string& language,
                                 Done done);
    static void Login(const std::string& markId, int type, const std::string& name, const std::string& iconUrl,
                      Done done);                                                 // brings the user's id
    static void SyncArchive(const std::string& archive, int version, Done done);  // brings the newer one
    static void Heartbeat(Done done);
    static void SubmitFeedback(const std::string& message, const std::string& contact, const std::string& documentInfo,
                               const std::string& appVersion, const std::string& device, const std::string& country,
                               Done done);
    static void UploadScore(const std::string& rankingId, int score, const std::string& info,
                            std::function<void(bool)> done);
    static void GetUserRank(const std::string& rankingId, Done done);

    static int GetArchiveVersion() { return Service<RequestManager>().archiveVersion; }
    static void SetArchiveVersion(int version) { Service<RequestManager>().archiveVersion = version; }
    static std::optional<std::string> BuildWebPageUrl(const std::string& page);  // none without a server

private:
    static struct ServerCaller Caller();

    std::string userId, token;
    int archiveVersion = 0;
};
