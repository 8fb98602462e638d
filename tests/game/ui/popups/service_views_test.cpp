#include "game/ui/popups/services/service_views.h"
#include "engine/picture/drawing.h"
#include "engine/scene/scene.h"
#include "engine/side_world.h"
#include "engine/system/application.h"
#include "framework/tools_manager.h"
#include "game/data/tables/localization.h"
#include "game/services/sdk_bridge.h"
#include "game/services/sdk_callbacks.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/place_question.h"
#include "game/ui/popups/services/ad_banner.h"
#include "game/ui/popups/services/ad_show.h"
#include "game/ui/popups/services/score_panels.h"
#include "game/ui/popups/services/share_panel.h"
#include "game/ui/web_page_panel.h"
#include "tests/test_world.h"

#include <filesystem>

#include <fstream>

using Brindlekit::ShareResult;

namespace {
// What the publisher's services want to be seen.
class ServiceViewsTest : public testing::Test {
protected:
    void Press(const std::string& button) {  // of the top panel
        world.Click(*PanelManager::Top()->content->Find(button)->Get<Button>());
        world.Run(0.3s);
    }
    TestWorld world{Stage::Settings{.asset = "scenes/gallery.json", .withLibrary = true}};
    ServiceViews& views = *Service<std::shared_ptr<ServiceViews>>();
};
}

TEST_F(ServiceViewsTest, ABannerStaysWhereItIsUntilSomebodyHidesIt) {
    int taps = 0;
    SdkCallbacks::Instance().OnBannerDidReceiveTapEvent.Add({}, [&](auto&) { ++taps; });
    SdkBridge::LoadAndShowBannerAd(SdkBridge::BannerPosition::BottomCenter);
    world.Run(1s);
    Service<Scene>().Load("scenes/stage.json");
    world.Run(0.1s);
    AdBanner& banner = world.The<AdBanner>();
    const auto place = banner.gameObject.Get<RectTransform>()->OnCanvas();
    EXPECT_EQ(place.min, Vec2(40, 0));
    EXPECT_EQ(place.max, Vec2(680, 100));
    world.Play("tap 300 50; run 0.1");
    EXPECT_EQ(taps, 1);
    SdkBridge::HideBannerAd();
    world.Run(0.1s);
    EXPECT_FALSE(world.Root().GetInChildren<AdBanner>());
}

TEST(ServiceViews, ABannerStaysAtTheEdgeOfAnyWindow) {
    TestWorld world{Stage::Settings{.picture = {360, 900}, .withLibrary = true}};
    const auto low = [&] {
        world.Run(1s);
        return world.The<AdBanner>().gameObject.Get<RectTransform>()->OnCanvas().min;
    };
    EXPECT_NE(SdkBridge::GetDeviceInfo().find(R"("ScaleScreenHeight": 900.0)"), std::string::npos);
    SdkBridge::LoadAndShowBannerAd(SdkBridge::BannerPosition::BottomCenter);
    EXPECT_EQ(low(), Vec2(40, -260));
    Service<Drawing>().frame.size = {360, 640};
    EXPECT_EQ(low(), Vec2(40, 0));
    Service<Drawing>().frame.size = {720, 640};
    EXPECT_EQ(low(), Vec2(40, 0));
    world.Click(*world.The<AdBanner>().gameObject.Find("Hide")->Get<Button>());
    Service<Drawing>().frame.size = {360, 900};
    world.Run(1s);
    EXPECT_FALSE(world.Root().GetInChildren<AdBanner>()) << "the player has closed it";
}

TEST_F(ServiceViewsTest, WhateverComesDuringAFilmIsSeenAfterIt) {
    const auto height = [&] { return world.The<AdBanner>().gameObject.Get<RectTransform>()->OnCanvas().min.y; };
    SdkBridge::LoadAndShowBannerAd(SdkBridge::BannerPosition::BottomCenter);
    world.Run(1s);
    EXPECT_EQ(height(), 0);
    SdkBridge::LoadAndShowBannerAd(SdkBridge::BannerPosition::TopCenter);
    SdkBridge::ShowRewardedVideoAd();
    world.Run(1s);
    ASSERT_TRUE(world.Root().GetInChildren<AdShow>());
    int scoresClosed = 0, placesAnswered = 0;
    const auto library = Brindlekit::Unitls::getRootViewController();
    library->ShowBoards({{.leaderboardId = "endless", .ever = 148}}, 2, [&] { ++scoresClosed; });
    library->ChoosePlace({}, false, [&](auto&) { ++placesAnswered; });
    world.Run(12s);
    world.The<PlaceQuestion>().Decline();
    world.Run(0.5s);
    EXPECT_FALSE(SideWorld::IsOpen());
    EXPECT_EQ(placesAnswered, 1);
    EXPECT_GT(height(), 1000);
    ASSERT_TRUE(PanelManager::Top<ScoresPanel>());
    Press("Close");
    EXPECT_EQ(scoresClosed, 1);
}

TEST_F(ServiceViewsTest, AQuestionIsAnsweredHoweverItCloses) {
    std::string answers;
    const auto ask = [&] {
        views.Ask({.text = "?", .no = "no", .yes = "yes"}, [&](bool yes) { answers += yes ? "yes " : "no "; });
        world.Run(0.3s);
    };
    ask(), Press("Buttons/Ok");
    ask(), Press("Buttons/Cancel");
    ask(), PanelManager::PopAll();
    ask();
    views.Share({.text = "Look"},
                [&](ShareResult result) { answers += result == ShareResult::Cancelled ? "kept " : ""; });
    Service<Scene>().Load("scenes/gallery.json");  // both go with it
    world.Run(0.3s);
    EXPECT_EQ(answers, "yes no no no kept ");
}

TEST_F(ServiceViewsTest, QuestionsComeInThePlayersLanguage) {
    for (const auto& [language, words, button] : {std::tuple{"English", "Continue as this player?", "Sign in"},
                                                  {"ChineseSimplified", "以此玩家的身份继续？", "登录"}}) {
        Localization::SetLanguage(language);
        int answer = -1;
        views.Ask({.title = "someone", .text = "以此玩家的身份继续？", .no = "取消", .yes = "登录"},
                  [&](bool yes) { answer = yes; });
        const auto box = PanelManager::Top<MessagePopup>();
        EXPECT_EQ(box->titleText->text, "someone");
        EXPECT_EQ(box->messageText->text, words);
        EXPECT_EQ(box->okButton->gameObject.GetInChildren<Text>()->text, button);
        Press("Buttons/Cancel");
        EXPECT_EQ(answer, 0);
    }
}

TEST_F(ServiceViewsTest, APageIsInTheBrowserAndItsBarInTheGame) {
    std::vector<std::string> opened;
    int closed = 0;
    Service<Application>().open = [&](const std::string& address) { opened.push_back(address); };
    SdkCallbacks::Instance().OnWebviewDidClose.Add({}, [&](auto&) { ++closed; });
    SdkBridge::ShowWebViewWithUrl("https://lumbrook.example/news?id=7");
    world.Run(0.2s);
    EXPECT_EQ(opened, std::vector<std::string>{"https://lumbrook.example/news?id=7"});
    auto& bar = world.The<WebPagePanel>();
    EXPECT_EQ(bar.title, "lumbrook.example");
    world.Click(*bar.gameObject.Find("Close")->Get<Button>());
    world.Run(0.1s);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(bar.IsActive());
}

TEST_F(ServiceViewsTest, ScoresOfADayOrEver) {
    int closed = 0;
    views.ShowBoards({{.leaderboardId = "endless", .today = 12, .thisWeek = 30, .ever = 148},
                      {.leaderboardId = "endless.2", .ever = 96}},
                     2, [&] { ++closed; });
    world.Run(0.3s);
    auto& panel = world.The<ScoresPanel>();
    ASSERT_EQ(panel.lines.size(), 2u);
    EXPECT_EQ(panel.lines[1].name, "Endless, Lamplighter");
    Press("Periods/Today");
    ASSERT_EQ(panel.lines.size(), 1u);
    EXPECT_EQ(panel.lines[0].score, 12);
    Press("Close");
    EXPECT_EQ(closed, 1);

    views.ShowAchievements({"lumbrook.monsters_2"}, [&] { ++closed; });
    const auto& first = world.The<AwardsPanel>().awards.at(0);
    EXPECT_EQ(first.name, "Who tidies up?");
    EXPECT_TRUE(first.isWon);
    EXPECT_FALSE(world.The<AwardsPanel>().awards.at(1).isWon);
}

TEST_F(ServiceViewsTest, WhatIsSharedGoesWhereThePlayerFindsIt) {
    const std::string picture = Application::PersistentPath() + "/photo.png";
    std::ofstream(picture) << "picture";
    const struct {
        std::string file, button;
        ShareResult result;
        bool isKept;
    } cases[] = {{picture, "Close", ShareResult::Cancelled, false},
                 {picture + "x", "Ways/Picture", ShareResult::Failed, false},
                 {picture, "Ways/Text", ShareResult::Failed, false},  // nobody has a clipboard here
                 {picture, "Ways/Picture", ShareResult::Completed, true}};
    for (const auto& each : cases) {
        std::optional<ShareResult> result;
        views.Share({.text = "Look", .address = "https://lumbrook.example", .image = each.file},
                    [&](ShareResult how) { result = how; });
        EXPECT_EQ(world.The<SharePanel>().text, "Look\nhttps://lumbrook.example");
        Press(each.button);
        EXPECT_EQ(result, each.result) << each.button;
        const std::filesystem::path pictures = Service<Application>().settings.pictureFolder;
        EXPECT_EQ(std::filesystem::exists(pictures), each.isKept);
    }
    std::optional<ShareResult> result;
    views.Share({.video = picture}, [&](ShareResult how) { result = how; });
    world.Run(0.3s);
    EXPECT_EQ(PanelManager::Top()->content->Find("Ways/Picture/Label")->Get<Text>()->text, "Keep the film");
    world.Play("key Escape");
    EXPECT_EQ(result, ShareResult::Cancelled);
    views.Share({}, [&](ShareResult how) { result = how; });
    EXPECT_EQ(result, ShareResult::Failed) << "there is nothing";
}

TEST_F(ServiceViewsTest, AShowGoesOnWithoutItsAct) {
    for (const auto& [key, row] : DataTable<ShowRow>::get_RowsByKey()) const_cast<ShowRow&>(row).figure = "nobody";
    int prizes = 0;
    views.PresentAd({.kind = Brindlekit::FullScreenAd::Kind::RewardedVideo,
                     .appeared = [] {},
                     .earned = [&] { ++prizes; },
                     .closed = [] {}});
    world.Run(13s);
    EXPECT_EQ(prizes, 1);
    EXPECT_NE(world.Log().find("nobody.json"), std::string::npos);
}

TEST_F(ServiceViewsTest, TheAdOfTheStartLiesOverTheGame) {
    int appeared = 0, ended = 0;
    views.PresentAd({.kind = Brindlekit::FullScreenAd::Kind::AppOpen,
                     .appeared = [&] { ++appeared; },
                     .earned = [] { FAIL(); },
                     .closed = [&] { ++ended; }});
    world.Run(0.1s);
    EXPECT_FALSE(world.The<AdShow>().hasPrize);
    Service<Scene>().Load("scenes/stage.json");  // the game goes on below it
    world.Run(4s);
    EXPECT_EQ(Service<Scene>().current, "scenes/stage.json");
    EXPECT_EQ(std::pair(appeared, ended), std::pair(1, 0));
    world.Run(1.2s);
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(views.CanPresentAds());
}
