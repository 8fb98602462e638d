#include "game/ui/popups/account/cloud_dialogs.h"
#include "engine/scene/scene.h"
#include "engine/side_world.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/save/save_archive.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/place_question.h"
#include "game/ui/popups/services/score_panels.h"
#include "game/ui/small_panels.h"
#include "tests/test_world.h"

#include <filesystem>
#include <fstream>

namespace {
class CloudDialogsTest : public testing::Test {
protected:
    void SetUp() override { world.Run(2s); }
    void WaitForPlaces() {
        for (int i = 0; i < 500 && !SideWorld::IsOpen(); ++i) world.Run(0.02s);
        ASSERT_TRUE(SideWorld::IsOpen());
    }
    void ChoosePlace() {  // the first one that he is offered
        CloudDialogs::OfferPlace();
        world.Run(0.6s);
        world.Click(*PanelManager::Top<MessagePopup>()->okButton);
        WaitForPlaces();
        world.The<PlaceQuestion>().Choose(0);
        world.Run(3s);
    }
    bool IsLocked() {
        const auto waiting = Scene::Find<WaitingPanel>();
        return waiting && waiting->gameObject.IsActive();
    }
    std::string Toast() {
        const auto found = world.Root().FindBelow("toast");
        return found ? found->GetInChildren<Text>()->text : "";
    }

    TestWorld world{Stage::Settings{.asset = "scenes/stage.json", .withLibrary = true}};
    const std::string home = Service<Application>().settings.home;
};
}  // namespace

TEST_F(CloudDialogsTest, ThePlayerChoosesAPlaceAndLaterTheLongerGame) {
    PerFrameCallbacker::AddPlayTime(5000);
    CloudDialogs::KeepCopy();
    WaitForPlaces();
    world.Run(30s);  // he thinks, and nobody gives up
    auto& question = world.The<PlaceQuestion>();
    ASSERT_FALSE(question.places.empty());
    EXPECT_EQ(question.places[0].path, "~/Lumbrook");
    question.Choose(0);
    world.Run(9s);
    EXPECT_TRUE(CloudSaveManager::IsSignedIn());
    EXPECT_TRUE(std::filesystem::exists(home + "/Lumbrook"));
    EXPECT_FALSE(PanelManager::Top());

    PerFrameCallbacker::AddPlayTime(-4000);
    CloudDialogs::KeepCopy();
    world.Run(4s);
    auto box = PanelManager::Top<MessagePopup>();
    ASSERT_TRUE(box);
    EXPECT_NE(box->messageText->text.find("1:23:"), std::string::npos) << box->messageText->text;
    EXPECT_NE(box->messageText->text.find("for 1"), std::string::npos) << box->messageText->text;
    world.Click(*box->okButton);
    world.Run(4s);
    box = PanelManager::Top<MessagePopup>();
    ASSERT_TRUE(box);
    EXPECT_FALSE(box->cancelButton->gameObject.IsActive());
    world.Click(*box->okButton);
    EXPECT_TRUE(Service<Application>().quitting);
}

TEST_F(CloudDialogsTest, ACopyOfANewerGameNeedsAnUpdate) {
    std::filesystem::create_directory(home + "/Lumbrook");
    std::ofstream(home + "/Lumbrook/player.json") << R"({ "id": "8", "name": "Bob" })";
    CloudDialogs::OfferPlace();
    world.Run(0.6s);
    world.Click(*PanelManager::Top<MessagePopup>()->okButton);
    WaitForPlaces();
    EXPECT_EQ(world.The<PlaceQuestion>().places.at(0).owner, "Bob");
    world.The<PlaceQuestion>().Choose(0);
    world.Run(9s);

    const std::string ours = SaveStore::Load<std::string>("app_version");
    SaveStore::Save("app_version", std::string("99.0.0"));
    const std::string bytes = SaveArchive::ExportAll().value();
    std::string copy = "9000|";
    for (const char each : bytes) copy += fmt::format("{:03}", static_cast<unsigned char>(each));
    SaveStore::Save("app_version", ours);
    Brindlekit::PlayerAccount::Instance().SetText("save", copy);
    Brindlekit::PlayerAccount::Instance().SaveCloud();
    CloudDialogs::KeepCopy();
    world.Run(4s);
    const auto box = PanelManager::Top<MessagePopup>();
    ASSERT_TRUE(box);
    EXPECT_NE(box->messageText->text.find("update"), std::string::npos) << box->messageText->text;
    EXPECT_FALSE(box->okButton->gameObject.IsActive());
}

TEST_F(CloudDialogsTest, APlaceGetsItsCopyAtOnce) {
    ChoosePlace();
    EXPECT_FALSE(PanelManager::Top());
    EXPECT_TRUE(Toast().starts_with("Copied")) << Toast();
}

// Its disk answers when the player has long been playing on.
TEST_F(CloudDialogsTest, NobodyWaitsForAFolderThatSleeps) {
    PerFrameCallbacker::AddPlayTime(5000);
    ChoosePlace();
    auto& account = Brindlekit::PlayerAccount::Instance();
    const auto wakeUp = std::exchange(account.onCloudLoaded, {});
    const auto answerLate = [&] {
        EXPECT_TRUE(IsLocked());
        world.Run(9s);
        EXPECT_FALSE(IsLocked());
        EXPECT_FALSE(PanelManager::Top());
        wakeUp(true);
        world.Run(2.5s);
        EXPECT_FALSE(PanelManager::Top());
    };
    CloudDialogs::KeepCopy();
    answerLate();
    EXPECT_TRUE(Toast().starts_with("Copied")) << Toast();

    PerFrameCallbacker::AddPlayTime(-4000);
    CloudDialogs::KeepCopy();
    answerLate();
    SaveStore::Save("first_run_begun", true);
    Service<Scene>().Load("scenes/home.json");
    world.Run(1s);
    ASSERT_TRUE(PanelManager::Top<MessagePopup>()) << "nobody asks which game to take";
    world.Click(*PanelManager::Top<MessagePopup>()->okButton);
    answerLate();
    EXPECT_TRUE(SaveStore::IsSavingEnabled()) << "a game was taken while another one was played";
}

TEST_F(CloudDialogsTest, ScoresOpenAsSoonAsTheDiskAnswers) {
    ChoosePlace();
    world.Run(9s);  // the copy is made by then
    CloudDialogs::ShowLeaderboards();
    EXPECT_TRUE(IsLocked());
    for (int i = 0; i < 500 && !PanelManager::Top(); ++i) world.Run(0.02s);
    world.Run(0.5s);
    EXPECT_TRUE(PanelManager::Top<ScoresPanel>());
    EXPECT_FALSE(IsLocked());
}

TEST_F(CloudDialogsTest, WhoeverWantsNoPlaceHearsSoAndPlaysOn) {
    CloudDialogs::OfferPlace();
    world.Run(0.6s);
    world.Click(*PanelManager::Top<MessagePopup>()->okButton);
    WaitForPlaces();
    world.The<PlaceQuestion>().Decline();
    world.Run(1s);
    EXPECT_FALSE(SideWorld::IsOpen());
    const auto box = PanelManager::Top<MessagePopup>();
    ASSERT_TRUE(box);
    EXPECT_FALSE(box->okButton->gameObject.IsActive());
    world.Click(*box->cancelButton);
    world.Run(0.5s);
    EXPECT_FALSE(PanelManager::Top());
    EXPECT_FALSE(CloudSaveManager::IsSignedIn());
}
