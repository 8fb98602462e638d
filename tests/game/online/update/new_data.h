#pragma once

#include "engine/system/files.h"
#include "tests/game/online/online_world.h"
#include "tools/local_server/publish.h"

// New data on the server of a test.
namespace NewData {
inline constexpr auto password = "open sesame";

inline void Connect(OnlineWorld& world) {
    world.Connect(&AppSettingsRow::updateUrl, "/update/");
    const_cast<AppSettingsRow&>(App::GetSdkSettings()).updatePassword = password;
}

// A file of the game in which somebody has changed something.
inline std::vector<std::string> PublishChange(OnlineWorld& world, const std::string& version, const std::string& file,
                                              const std::function<void(nlohmann::ordered_json& content)>& change) {
    const std::string folder = Application::PersistentPath() + "/designer/";
    std::filesystem::remove_all(folder);
    auto content = nlohmann::ordered_json::parse(*ReadFile("assets/" + file));
    change(content);
    WriteFile(folder + file, content.dump(1));
    return ::Publish(world.server.folder, folder, version, password);
}
inline std::vector<std::string> Publish(OnlineWorld& world, const std::string& version, int hpOfTheFirstMonster) {
    return PublishChange(world, version, "tables/monsters.json",
                         [&](auto& monsters) { monsters["1"]["hp"] = hpOfTheFirstMonster; });
}
inline void PublishText(OnlineWorld& world, const std::string& version, const std::string& file, const std::string& key,
                        const std::string& text) {
    PublishChange(world, version, "texts/" + file + ".json", [&](auto& texts) { texts[key]["English"] = text; });
}
}
