#include "tools/local_server/update_server.h"

#include <regex>

using Json = PublisherServer::Json;
using Reply = LocalServer::Reply;

// An offer counts for one version of the game, or for all others: { "default": { "version": "1.1.0", "info": { … } } }
static Reply TellOffer(const std::string& folder, const std::string& version) {
    const Json offers = LocalServer::ReadJson(folder + "/update_offer.json");
    Json offer = offers.value(version, Json::object());
    if (!offer.empty()) offer["info"] = offer["info"].dump();  // a text within the text
    return {.body = Json{{"code", 1}, {"data", {{"data", offer}}}}.dump()};
}

LocalServer::Part ServeUpdates(const std::string& folder) {
    return [folder](const LocalServer::Request& request) -> std::optional<Reply> {
        if (request.path == "/settings/update")
            return TellOffer(folder, LocalServer::ReadForm(request.query)["version"]);
        static const std::regex known(R"(/update/(versions\.txt|\d+\.\d+\.zip))");
        if (!std::regex_match(request.path, known)) return {};
        const auto content = LocalServer::ReadFile(folder + request.path);
        if (!content) return Reply{.status = 404, .contentType = "text/plain"};
        return Reply{.body = *content, .contentType = "application/octet-stream"};
    };
}
