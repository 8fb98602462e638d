#include "app/server_settings.h"
#include "engine/base/assets.h"
#include "engine/system/application.h"
#include "engine/system/files.h"
#include "engine/system/web_request.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

static const std::string libraryFile = "framework/settings.json";

static json Settings() {
    std::string text = ReadFile("tools/local_server/client.json").value_or("");
    constexpr std::string_view placeholder = "SERVER";
    for (std::size_t at = 0; (at = text.find(placeholder, at)) != text.npos; at += ServerSettings::address.size())
        text.replace(at, placeholder.size(), ServerSettings::address);
    return json::parse(text);
}

void ServerSettings::Use() {
    if (address.empty()) return;
    if (!IsOnThisMachine(address)) throw std::runtime_error(address + " is no address like http://127.0.0.1:8080");
    while (address.ends_with('/')) address.pop_back();  // as browsers have it
    const json all = Settings();
    Service<Assets>().Add("app_settings.local.json", all.at("game").dump());
    Service<Assets>().Add("sdk_settings.local.json", all.at("publisher").dump());
    Service<Application>().online = true;  // no network is needed
}

std::string ServerSettings::LibraryFile() {
    if (address.empty()) return libraryFile;
    json settings = json::parse(ReadFile(libraryFile).value_or("{}"));
    settings.merge_patch(Settings().at("library"));
    const std::string file = Application::PersistentPath() + "/services/server.json";
    WriteFile(file, settings.dump(1));
    return file;
}
