#include "tools/local_server/switch_server.h"

using Json = PublisherServer::Json;
using Reply = LocalServer::Reply;

static Reply Tell(const char* key, const Json& result) {
    return {.body = Json{{"code", 1}, {"message", ""}, {"data", {{key, result}}}}.dump()};
}

// { "1": { "name": "countries", "value": "DE|AT", "kind": "live" }, … }: all, or the one that is asked for.
static Json ListSwitches(const Json& content, const std::string& wanted) {
    Json entries = Json::object();
    for (const char* kind : {"live", "keep"}) {
        const Json ofKind = content.value(kind, Json::object());
        for (const auto& [name, value] : ofKind.items())
            if (wanted.empty() || wanted == name)
                entries[std::to_string(entries.size() + 1)] = {{"name", name}, {"value", value}, {"kind", kind}};
    }
    return entries;
}

// "PlayerId <==> testers": does he belong to them?
static int IsIn(const Json& groups, const std::string& group, const std::string& who) {
    const Json members = groups.value(group, Json::array());
    return std::ranges::count(members, Json(who)) > 0;
}

LocalServer::Part ServeSwitches(const std::string& folder) {
    return [folder](const LocalServer::Request& request) -> std::optional<Reply> {
        if (request.path == "/settings/ads") {
            const auto ads = LocalServer::ReadFile(folder + "/ads.json");
            return ads ? Reply{.body = *ads} : Reply{.status = 404};
        }
        if (!request.path.starts_with("/settings/")) return {};
        const Json content = LocalServer::ReadJson(folder + "/switches.json");
        LocalServer::Fields posted = LocalServer::ReadForm(request.body), query = LocalServer::ReadForm(request.query);
        if (request.path == "/settings/switches") return Tell("result", ListSwitches(content, posted["switch"]));
        if (request.path == "/settings/check")
            return Tell("result", IsIn(content.value("groups", Json::object()), posted["right"], posted["left"]));
        if (request.path == "/settings/value")
            return Tell("data", content.value("numbers", Json::object()).value(query["key"], 0));
        return {};
    };
}
