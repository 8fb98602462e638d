#include "game/screens/unsaved_notice.h"
#include "engine/side_world.h"
#include "engine/system/application.h"
#include "engine/system/preferences.h"
#include "game/progress/game_data_manager.h"
#include "game/save/save_store.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/toast.h"
#include "tests/game/save/full_disk.h"
#include "tests/test_world.h"

namespace {
class UnsavedNoticeTest : public testing::Test {
protected:
    void GoHome() {
        Service<Scene>().Load("scenes/home.json");
        world.Run(1.5s);
    }
    std::string Read() {  // what the open box says
        const auto box = PanelManager::Top<MessagePopup>();
        return box ? box->messageText->text : "";
    }

    TestWorld world;
    const std::string isFull = "The disk is full. Make some room, and your game will be saved.";
    const std::string isLost = isFull + "\nIf you quit now, you lose what you did last.";
};
}  // namespace

TEST_F(UnsavedNoticeTest, TellsOfAFullDiskUntilThereIsRoom) {
    SaveStore::Save("first_run_begun", true);
    {
        const FullDisk full(0);
        world.Restart();
        Preferences::Set("volume", 0.5f);
        GoHome();
        EXPECT_EQ(Read(), isFull);
        world.Click(*PanelManager::Top<MessagePopup>()->okButton);
        GameDataManager::AddGems(70 - GameDataManager::GetGems(), false);
        world.Run(1.5s);
        EXPECT_NE(Read(), isFull) << "he knows";
        PanelManager::PopAll();
        UnsavedNotice::AskToQuit();
        EXPECT_EQ(Read(), isLost);
        PanelManager::PopAll();
        EXPECT_FALSE(UnsavedNotice::MayClose());
        EXPECT_EQ(Read(), isLost);
        EXPECT_TRUE(UnsavedNotice::MayClose()) << "he closes the window once more";
        PanelManager::PopAll();
        EXPECT_FALSE(UnsavedNotice::MayClose()) << "he had stayed";
        PanelManager::PopAll();
        SideWorld::Open("prefabs/ui/message_box.json");
        EXPECT_FALSE(UnsavedNotice::MayClose());
        SideWorld::Close();
        EXPECT_EQ(Read(), "");
        world.Run(0.1s);
        EXPECT_EQ(Read(), isLost) << "when the show is over";
        Service<Scene>().Load("scenes/run.json");
        world.Run(1.1s);
        EXPECT_EQ(world.The<Toast>().text->text, isFull);
        EXPECT_NE(world.Log(), "");
    }
    EXPECT_TRUE(UnsavedNotice::MayClose());
    world.Restart();
    EXPECT_EQ(GameDataManager::GetGems(), 70);
    EXPECT_EQ(Preferences::GetFloat("volume"), 0.5f);
    {
        GoHome();
        PanelManager::PopAll();
        const FullDisk full(0);
        GameDataManager::AddGems(1, false);
        world.Run(1.5s);
        EXPECT_EQ(Read(), isFull) << "it fills up before his eyes";
        EXPECT_NE(world.Log(), "");
    }
}

TEST_F(UnsavedNoticeTest, DoesNotCallABrokenDiskFull) {
    const std::string draft = Application::PersistentPath() + "/save/.draft.new";
    std::filesystem::create_directory(draft);  // where everything is written first
    SaveStore::Save("a", 1);
    EXPECT_EQ(UnsavedNotice::Why(), "The disk can't be written to. Your game will be saved as soon as it can.");
    std::filesystem::remove(draft);
    world.Run(0.02s);
    EXPECT_EQ(UnsavedNotice::Why(), "");
    EXPECT_NE(world.Log(), "");

    std::filesystem::remove_all(Application::PersistentPath() + "/save");
    SaveStore::Save("a", 2);
    UnsavedNotice::AskToQuit();
    EXPECT_TRUE(Read().starts_with("The folder with your game is gone.")) << Read();
}
