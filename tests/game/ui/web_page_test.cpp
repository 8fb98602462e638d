#include "game/ui/popups/account/web_page.h"
#include "engine/system/application.h"
#include "framework/web_view_vc.h"
#include "game/services/platform_service_host.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/services/service_views.h"
#include "game/ui/web_page_panel.h"
#include "tests/test_world.h"

namespace {
class WebPageTest : public testing::Test {
protected:
    WebPageTest() {
        Service<Application>().open = [this](const std::string& address) { opened += address + ' '; };
        PlatformServiceHost::get_Instance().UrlLoading.Add({}, [this](const auto& url) { visited += url + ' '; });
    }
    template <class T>
    bool IsShown() {
        const auto found = world.Root().GetInChildren<T>();
        return found && found->IsActive();
    }

    std::string opened, visited, told;
    TestWorld world{Stage::Settings{.asset = "scenes/stage.json", .withLibrary = true}};
};

// A view that only writes down what it is asked.
class WrittenView : public WebViewBase {
public:
    explicit WrittenView(std::string& told) : told(told) {}
    void Show(int top, int bottom, int left, int right) override {
        told += fmt::format("show {} {} {} {} ", top, bottom, left, right);
    }
    void LoadUrl(const std::string& url) override { told += "load " + url + ' '; }
    void Close() override { told += "close "; }
    void CallJS(const std::string& function, const std::string& message) override {
        told += fmt::format("{}(\"{}\") ", function, message);
    }

private:
    std::string& told;
};
}

TEST_F(WebPageTest, TellsWhatIsStoredAndAnswersWhoHasReadIt) {
    PanelManager::ShowLocalPage();
    world.Run(0.1s);
    auto& page = world.The<StoredPage>();
    EXPECT_EQ(page.save, Application::PersistentPath());
    EXPECT_EQ(visited, "asset:pages/stored.json ");
    world.Click(*page.gameObject.FindBelow("Read")->Get<Button>());
    world.Run(0.1s);
    EXPECT_EQ(page.answer, "page_stored_thanks");
    const auto panel = world.Root().GetInChildren<WebPagePanel>();
    world.Play("key Escape");
    EXPECT_FALSE(IsShown<WebPagePanel>());
    EXPECT_FALSE(IsShown<StoredPage>());
    EXPECT_EQ(&PanelManager::ShowWebView("asset:pages/stored.json", WebPagePanel::terms), panel.Get());
    EXPECT_TRUE(IsShown<StoredPage>());
}

TEST_F(WebPageTest, TheWebOpensInTheBrowserAndOtherAddressesNowhere) {
    struct Case {
        std::string url, opened, icon;
    };
    for (const Case& each :
         std::vector<Case>{{"https://lumbrook.example/a?b", "https://lumbrook.example/a?b ", "world"},
                           {"file:///etc/passwd", "", "padlock"},
                           {"asset:tables/panels.json", "", "padlock"},
                           {"asset:pages/../tables/panels.json", "", "padlock"},
                           {"asset:pages/none.json", "", "padlock"}}) {
        opened.clear();
        PanelManager::ShowWebView(each.url, 0);
        world.Run(0.1s);
        EXPECT_EQ(opened, each.opened) << each.url;
        EXPECT_EQ(world.Root().FindBelow("Web view")->FindBelow("Icon")->Get<Image>()->sprite, "icons/" + each.icon);
    }
}

TEST_F(WebPageTest, ThePublishersPagesTellWhenTheyAreClosed) {
    struct Ear : Brindlekit::WebViewDelegate {
        int opened = 0, closed = 0;
        void webviewDidOpen() override { ++opened; }
        void webviewDidClose() override { ++closed; }
    };
    const auto ear = std::make_shared<Ear>();
    ServiceViews views;
    for (const bool byPlayer : {true, false}) {
        const auto page = std::make_shared<Brindlekit::WebViewVC>();
        page->loadUrlStr = "https://games.example";
        page->title = page->titleLab = "游戏推荐";
        page->delegate = ear;
        views.ShowPage(page);
        world.Run(0.1s);
        EXPECT_EQ(world.The<WebPagePanel>().title, "More games");
        byPlayer ? world.The<WebPagePanel>().Close() : page->closeBtnAc();
        EXPECT_FALSE(IsShown<WebPagePanel>());
    }
    EXPECT_EQ(ear->opened, 2);
    EXPECT_EQ(ear->closed, 2);
}

TEST_F(WebPageTest, ThePageBeforeHearsItsEnd) {
    std::string ended;
    const auto open = [&](const char* name) {
        PanelManager::ShowWebView("asset:pages/stored.json", 0).whenClosed = [&ended, name] { ended += name; };
        world.Run(0.1s);
    };
    open("a"), open("b");
    EXPECT_EQ(ended, "a");
    PanelManager::ShowLocalPage();
    EXPECT_EQ(ended, "ab");
    EXPECT_TRUE(IsShown<StoredPage>());
    world.The<WebPagePanel>().Close();
    EXPECT_EQ(ended, "ab");
    open("c");
    Service<Scene>().Load("scenes/stage.json");
    world.Run(0.1s);
    EXPECT_EQ(ended, "abc");
}

TEST_F(WebPageTest, PanelsLeaveRoomForTheirBar) {
    PlatformServiceHost::get_Instance().webView = std::make_unique<WrittenView>(told);
    WebPagePanel& panel = PanelManager::ShowWebView("x", 0);
    panel.Close();
    told.clear();
    world.Root().Find("Canvas")->transform.localScale = {2, 2, 1};
    panel.top = 30, panel.bottom = 20, panel.left = panel.right = 0;
    panel.Open("a", 2);
    panel.Open("b", WebPagePanel::privacy);
    panel.Close();
    EXPECT_EQ(told, "show 60 40 0 0 load a show 200 40 0 0 load b close ");
}

TEST_F(WebPageTest, MessagesFindTheirHandler) {
    PlatformServiceHost& host = PlatformServiceHost::get_Instance();
    std::string heard;
    const auto hear = [&](const std::string& name) {
        return [&heard, name](const auto& argument) { heard += name + '=' + argument.value_or("none") + ' '; };
    };
    host.RegisterJsHandler("vote", hear("old"));
    host.RegisterJsHandler("vote", hear("vote"));
    host.RegisterJsHandler("bad", [](const auto&) { throw std::runtime_error("it broke"); });
    for (const char* each : {"vote:3:4", "vote", "bad", "nobody", "vote:"}) host.OnJsCall(each);
    host.UnregisterJsHandler("vote");
    host.OnJsCall("vote");
    EXPECT_EQ(heard, "vote=3:4 vote=none vote= ");
    EXPECT_NE(world.Log().find("it broke"), std::string::npos);

    host.webView = nullptr;
    host.OpenUrl("https://lumbrook.example");
    EXPECT_EQ(opened, "https://lumbrook.example ");
    PlatformServiceHost::Release();
    EXPECT_FALSE(world.Root().GetInChildren<PlatformServiceHost>());
}
