/*
 * Plays the whole game as a player would, with a hidden window, and checks what he sees and what
 * is left in the save folder. Start hooks into the window's events: its handler either answers a
 * question or notes the balances, then quits, so that PlayAll comes to its end. The save folder
 * outlives each Start within a test, so the starts build on one another.
 */
#include "app/play.h"
#include "engine/system/files.h"
#include "engine/system/window.h"
#include "game/progress/game_data_manager.h"
#include "game/save/save_store.h"
#include "game/save/scramble.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "tests/test_world.h"

#include <SDL.h>

#include <cstdlib>
#include <filesystem>

namespace fs = std::filesystem;

namespace {
// A player who starts the game, answers its question, looks at what he has, and closes it.
class PlayTest : public testing::Test {
protected:
    PlayTest() {
        setenv("ALSOFT_DRIVERS", "null", 1);
        setenv("XDG_DATA_HOME", folder.path.c_str(), 1);
    }
    ~PlayTest() override { unsetenv("XDG_DATA_HOME"); }

    std::map<std::string, std::string> Files() const {
        std::map<std::string, std::string> files;
        for (const fs::path& file : fs::directory_iterator(save)) files[file.filename()] = ReadFile(file).value_or("");
        return files;
    }

    // Returns what he has seen. He says yes only once.
    std::string Start(bool goesOn) {
        std::string seen;
        // The handler below runs only when an event arrives. One is pushed before the loop starts
        // and one after each Quit, so that the game that follows a yes gets its turn too.
        const auto wake = [] {
            SDL_Event event{.type = SDL_USEREVENT};
            SDL_PushEvent(&event);
        };
        Window window({.visible = false, .size = {180, 320}});
        window.takes = [&](const SDL_Event&) {
            if (const auto box = PanelManager::Top<MessagePopup>()) {
                seen += "a question, ";
                // The exchange leaves goesOn false, so a second question would get a no.
                Button& answer = std::exchange(goesOn, false) ? *box->okButton : *box->cancelButton;
                answer.Press(), answer.Release();
                EXPECT_TRUE(Service<Application>().quitting);
            } else
                seen += fmt::format("{} coins and {} gems, ", GameDataManager::GetCoins(), GameDataManager::GetGems());
            Application::Quit();
            wake();
            return true;
        };
        wake();
        const bool hasPlayed = PlayAll(window, "scenes/stage.json", 0);
        return seen + (hasPlayed ? "the end" : "no game");
    }

    const TestWorld world;
    const TemporaryFolder folder;
    const std::string save = folder.path + "/lumbrook/save/";
};
}

TEST_F(PlayTest, GoesOnWithoutMissingFilesOnlyIfThePlayerLikes) {
    {
        // The block ends this game before Start opens the same save folder.
        const Game game({});
        GameDataManager::AddCoins(500, false);
        GameDataManager::AddGems(70, false);
    }
    EXPECT_EQ(Start(true), "500 coins and 70 gems, the end");
    // Both copies go, so that the .old one can't stand in for the other.
    fs::remove(save + FileNameForKey("coins"));
    fs::remove(save + FileNameForKey("coins") + ".old");
    const auto before = Files();
    EXPECT_EQ(Start(false), "a question, no game");
    EXPECT_TRUE(Files() == before);
    EXPECT_EQ(Start(true), "a question, 0 coins and 70 gems, the end");
    // After one yes the loss is settled and isn't asked about again.
    EXPECT_EQ(Start(true), "0 coins and 70 gems, the end");
}
