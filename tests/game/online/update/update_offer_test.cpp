#include "engine/system/files.h"
#include "game/services/ads/remote_config.h"
#include "tests/game/online/online_world.h"

#include <nlohmann/json.hpp>

// The game has version 1.0.0.
TEST(UpdateOffer, IsForNewerVersionsAndForSomePlayersFirst) {
    OnlineWorld world;
    world.Connect(&AppSettingsRow::serverUrl, "/settings/");
    const auto ask = [&](const std::string& offers) {
        WriteFile(world.server.folder + "/update_offer.json", offers);
        std::string heard = "nothing";
        const auto hear = [&](bool isOffered, const std::string& version, const std::string& text) {
            heard = isOffered ? version + ' ' + text : "no";
        };
        RemoteConfig::CheckForUpdate(hear, 5);
        world.Run(0.1s);
        return heard;
    };
    EXPECT_EQ(ask(R"({"default": {"version": "1.0.1", "info": {"text": "New."}}})"), "1.0.1 New.");
    EXPECT_EQ(ask(R"({"default": {"version": "1.0.0", "info": {"text": "New."}}})"), "no");
    EXPECT_EQ(ask(R"({"default": {"version": "0.10.25", "info": {"text": "New."}}})"), "no");
    EXPECT_EQ(ask(R"({"default": {"version": "1.0.1", "info": {}}})"), "no");
    EXPECT_EQ(ask(R"({"default": {"version": "1.0.1", "info": {"text": "New.", "percent": 0}}})"), "no");
    EXPECT_EQ(ask(R"({"default": {"version": "3.0.0", "info": {"text": "All."}},
                      "1.0.0": {"version": "2.0.0", "info": {"text": "Ours."}}})"),
              "2.0.0 Ours.");
    world.isOnline = false;
    EXPECT_EQ(ask("{}"), "no");
    world.isOnline = true;

    // Who is among them stays so, until there is another version or share.
    const auto draw = [&](int version) {
        return ask(fmt::format(R"({{"default": {{"version": "2.{}.0", "info": {{"text": "New.", "percent": 50}}}}}})",
                               version)) != "no";
    };
    int chosen = 0;
    for (int version = 0; version < 40; ++version) {
        const bool isChosen = draw(version);
        chosen += isChosen;
        for (int i = 0; i < 3; ++i) EXPECT_EQ(draw(version), isChosen);
    }
    EXPECT_NEAR(chosen, 20, 12);
    const bool isChosen = draw(39);
    world.Restart();
    world.Plug();
    world.Connect(&AppSettingsRow::serverUrl, "/settings/");
    EXPECT_EQ(draw(39), isChosen);
}
