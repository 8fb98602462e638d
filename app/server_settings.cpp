#include "app/server_settings.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/system/application.h"
#include "engine/system/files.h"
#include "engine/system/web_request.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

static const std::string libraryFile = "framework/settings.json";

std::string ServerSettings::ReadReal() {
    const auto text = ReadFile("servers.json");
    if (text && !json::accept(*text)) throw std::runtime_error("servers.json is no JSON");
    return text.value_or("");
}

std::string ServerSettings::StandIn(std::string address) {
    if (!IsOnThisMachine(address)) throw std::runtime_error(address + " is no address like http://127.0.0.1:8080");
    while (address.ends_with('/')) address.pop_back();  // as browsers have it
    std::string text = ReadFile("tools/local_server/client.json").value_or("");
    constexpr std::string_view placeholder = "SERVER";
    for (std::size_t at = 0; (at = text.find(placeholder, at)) != text.npos; at += address.size())
        text.replace(at, placeholder.size(), address);
    return text;
}

// What one of its sections says; nothing, if it is missing.
static json Section(const char* name) { return json::parse(ServerSettings::all).value(name, json::object()); }

void ServerSettings::Use() {
    if (all.empty()) return;
    const json game = Section("game");
    Service<Assets>().Add("app_settings.servers.json", game.dump());
    Service<Assets>().Add("sdk_settings.servers.json", Section("publisher").dump());
    if (IsOnThisMachine(game.value("serverUrl", ""))) Service<Application>().online = true;  // no network is needed
}

std::string ServerSettings::LibraryFile() {
    if (all.empty()) return libraryFile;
    json settings = json::parse(ReadFile(libraryFile).value_or("{}"));
    settings.merge_patch(Section("library"));
    const std::string file = Application::PersistentPath() + "/services/server.json";
    const bool done = Guard(nullptr, "settings of the services", [&] { WriteFile(file, settings.dump(1)); });
    return done || ReadFile(file) ? file : libraryFile;  // that of the last start, when the disk is full
}
