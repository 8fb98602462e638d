#include "tools/local_server/local_server.h"
#include "tools/local_server/report_server.h"
#include "tools/local_server/switch_server.h"
#include "tools/local_server/update_server.h"

#include <fmt/format.h>

#include <chrono>
#include <fstream>
#include <sstream>

using Json = PublisherServer::Json;

LocalServer::Fields LocalServer::ReadForm(const std::string& text) {
    Fields fields;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t end = std::min(text.find('&', at), text.size()), mark = std::min(text.find('=', at), end);
        const std::size_t value = std::min(mark + 1, end);
        fields[text.substr(at, mark - at)] = Brindlekit::jm_urlDecode(text.substr(value, end - value)).value_or("");
        at = end + 1;
    }
    return fields;
}

std::optional<std::string> LocalServer::ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return {};
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

Json LocalServer::ReadJson(const std::string& path) {
    try {
        return Json::parse(ReadFile(path).value_or("{}"));
    } catch (const std::exception& error) {
        throw std::runtime_error(path + ": " + error.what());
    }
}

static double MachineTime() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

LocalServer::LocalServer(std::string where, std::function<double()> clock)
    : folder(std::move(where)),
      publisher(PublisherServer::Settings{.clock = clock}) {
    publisher.users = ReadJson(folder + "/users.json");
    parts = {
        [this](const Request& request) { return AskPublisher(request); },
        ServeReports(folder),
        ServeSwitches(folder),
        [clock = clock ? clock : MachineTime](const Request& request) -> std::optional<Reply> {
            if (request.path != "/time") return {};
            return Reply{.body = fmt::format("{:.4f}", clock()), .contentType = "text/plain"};
        },
        ServeUpdates(folder),
    };
}

std::optional<LocalServer::Reply> LocalServer::AskPublisher(const Request& request) {
    if (!request.path.starts_with("/api/")) return {};
    if (const Json told = ReadJson(folder + "/publisher.json"); !told.empty()) publisher.content = told;
    const auto answer = publisher.Answer(request.path, request.body, request.contentType);
    if (!answer) return {};
    if (request.path.starts_with("/api/User/"))
        std::ofstream(folder + "/users.json") << publisher.users.dump(1, ' ', false, Json::error_handler_t::replace);
    return Reply{.body = *answer};
}

LocalServer::Reply LocalServer::Answer(const Request& request) {
    heard.push_back(request);
    try {
        for (const Part& each : parts)
            if (auto reply = each(request)) return *reply;
    } catch (const std::exception& error) {  // mostly somebody has made a mistake in one of its files
        return {.status = 500, .body = error.what(), .contentType = "text/plain"};
    }
    return {.status = 404, .body = "nobody answers to " + request.path, .contentType = "text/plain"};
}
