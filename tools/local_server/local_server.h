#pragma once

#include "tools/local_server/publisher_server.h"

// All servers that the game may talk to, in one: a function from a request to its answer. Tests put it in the place of the
// network; tools/server puts it behind a port of this machine.
//     LocalServer server(folder);
//     Service<WebRequests>().standIn = ...  // see tests/game/online/online_world.h
// Each protocol is a part of its own, which knows its paths: add one to the list in local_server.cpp.
class LocalServer {
public:
    struct Request {
        std::string method = "GET", path = {}, query = {}, body = {}, contentType = {};  // path: "/config/sync"
    };
    struct Reply {
        int status = 200;
        std::string body = {}, contentType = "application/json";
    };
    using Part = std::function<std::optional<Reply>(const Request& request)>;  // none: that isn't its path

    explicit LocalServer(std::string folder, std::function<double()> clock = {});
    Reply Answer(const Request& request);

    using Fields = std::map<std::string, std::string>;
    static Fields ReadForm(const std::string& text);  // a query, or what was posted: "name=Tom%20Hill&level=3"
    static std::optional<std::string> ReadFile(const std::string& path);  // none when there is none
    // Empty when there is none; throws when it is wrong.
    static PublisherServer::Json ReadJson(const std::string& path);

    const std::string folder;  // where it keeps what came in, and finds what it tells; see tools/local_server/content
    PublisherServer publisher;
    std::vector<Request> heard = {};  // oldest first

private:
    std::optional<Reply> AskPublisher(const Request& request);

    std::vector<Part> parts;
};
