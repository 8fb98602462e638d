#pragma once

#include "framework/toolkit.h"

#include <map>

// The publisher's web API, for tests and for trying the game out: one function from a request to its answer. It takes
// nothing on trust, since a mistake of the game would otherwise be one here, too.
class PublisherServer {
public:
    using Json = Brindlekit::Json;

    struct Settings {
        std::string gameId = "test-game", secret = "test-secret-of-the-game";
        Brindlekit::Vector iv = {1, 2, 3, 4, 5, 6, 7, 8};
        std::function<double()> clock = {};  // seconds since 1970; none: the machine's
    };
    explicit PublisherServer(Settings settings) : settings(std::move(settings)) {}
    PublisherServer() : PublisherServer(Settings()) {}

    // "/api/User/Login" and what was posted there, as JSON or as a form. Paths that it doesn't know: none.
    std::optional<std::string> Answer(const std::string& path, const std::string& body,
                                      const std::string& contentType = "application/json");

    Json content = Json::object();  // what it tells: "config", "serverInfo", "activities", "announcements", "goods"
    Json users = Json::object();    // by "markid": id, token, archive, version, scores
    std::vector<std::pair<std::string, Json>> heard = {};  // every request that was in order, oldest first

private:
    enum class Key { None, Secret, Session };
    struct Call;
    static const std::map<std::string, Call> calls;

    int Check(const Json& fields, const Call& call);
    Json* UserOf(const Json& fields);
    std::string KeyFor(Key key, const Json& fields) const;

    Json Tell(const Json& fields);
    Json Login(const Json& fields);
    Json Sync(const Json& fields);
    Json UploadScore(const Json& fields);
    Json GetUserRank(const Json& fields);
    Json Leaderboard(const Json& fields);

    const Settings settings;
    std::map<std::string, double> nonces;  // and when they came
    std::string lastToken, told;
};
