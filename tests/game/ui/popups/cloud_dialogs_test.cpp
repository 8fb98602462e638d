#include "game/ui/popups/account/cloud_dialogs.h"
#include "engine/side_world.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/place_question.h"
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
    const std::string bytes = SaveStore::ExportAll().value();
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
    CloudDialogs::OfferPlace();
    world.Run(0.6s);
    world.Click(*PanelManager::Top<MessagePopup>()->okButton);
    WaitForPlaces();
    world.The<PlaceQuestion>().Choose(0);
    world.Run(3s);
    EXPECT_FALSE(PanelManager::Top());
    EXPECT_TRUE(Toast().starts_with("Copied")) << Toast();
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
