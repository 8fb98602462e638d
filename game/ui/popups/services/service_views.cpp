#include "game/ui/popups/services/service_views.h"
#include "engine/scene/prefab.h"
#include "engine/side_world.h"
#include "engine/system/application.h"
#include "engine/system/web_request.h"
#include "framework/web_view_vc.h"
#include "game/data/tables/localization.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/services/ad_banner.h"
#include "game/ui/popups/services/ad_show.h"
#include "game/ui/popups/services/score_panels.h"
#include "game/ui/popups/services/share_panel.h"
#include "game/ui/web_page_panel.h"

using namespace Brindlekit;

static constexpr auto showPrefab = "prefabs/ui/services/show.json", bannerPrefab = "prefabs/ui/services/banner.json";
static constexpr float videoLength = 12, interstitialLength = 5;  // seconds

void ServiceViews::SetUp() { DataTable<ShowRow>::Load("shows", true); }

// Ads.
bool ServiceViews::CanPresentAds() const { return !show && !isWaiting; }

void ServiceViews::PresentAd(const FullScreenAd& wanted) {
    if (!CanPresentAds()) {
        wanted.failed("another one is being shown");
        return;
    }
    ad = wanted;
    isWaiting = true;
}

bool ServiceViews::IsCovered() const { return SideWorld::IsOpen(); }

void ServiceViews::ChangeShows() {
    if (show && show->isOver) End();
    else if (isWaiting && !SideWorld::IsOpen()) Begin();
    placeAsker.EndOldQuestion();
    EndLostPanels();
}

// Whatever comes first is the answer.
template <class... Values>
static std::function<void(Values...)> Once(std::function<void(Values...)> call) {
    return [waiting = std::make_shared<decltype(call)>(std::move(call))](Values... values) {
        if (const auto first = std::exchange(*waiting, nullptr)) first(values...);
    };
}

// A panel that goes with its scene doesn't close.
void ServiceViews::TellWhenGone(BasePanel& panel, std::function<void()> tell) {
    panels.push_back({panel, std::move(tell)});
}

void ServiceViews::EndLostPanels() {
    std::vector<OpenPanel> lost;
    std::erase_if(panels, [&](const OpenPanel& each) {
        if (!each.panel) lost.push_back(each);
        return !each.panel;
    });
    for (const OpenPanel& each : lost) each.tell();
}

void ServiceViews::Begin() {
    isWaiting = false;
    const bool hasPrize =
        ad.kind == FullScreenAd::Kind::RewardedVideo || ad.kind == FullScreenAd::Kind::RewardedInterstitial;
    const bool stopsTheGame = ad.kind != FullScreenAd::Kind::AppOpen;
    GameObject& object = stopsTheGame ? SideWorld::Open(showPrefab) : Spawn(showPrefab);
    object.survivesSceneLoad = true;  // the game may go from its title to home meanwhile
    show = object.GetInChildren<AdShow>();
    show->Begin(hasPrize ? videoLength : interstitialLength, hasPrize);
    ad.appeared();
}

void ServiceViews::End() {
    const bool earns = show->isWatched && show->hasPrize;
    show->gameObject.Destroy();
    show = nullptr;
    SideWorld::Close();
    if (earns) ad.earned();
    ad.closed();
}

void ServiceViews::ShowBanner(const std::string&, const Brindlekit::Rectangle& frame, std::function<void()> tapped) {
    HideBanner();
    GameObject& canvas = Spawn(bannerPrefab);
    canvas.survivesSceneLoad = true;
    banner = canvas.GetInChildren<AdBanner>();
    banner->Show(frame, std::move(tapped));
}

void ServiceViews::HideBanner() {
    if (banner) banner->Hide();
}

// Pages.
// The page itself is open in the system's browser; in the game there is the bar that closes it.
void ServiceViews::ShowPage(std::shared_ptr<WebViewVC> page) {
    page->viewDidLoad();
    if (!page->decidePolicyForNavigationAction(page->loadUrlStr)) return page->closeBtnAc();
    WebPagePanel& panel = PanelManager::ShowWebView(page->loadUrlStr, 0);
    page->didFinishNavigation({});
    panel.title = page->titleLab.empty() ? HostOf(page->loadUrlStr) : Localization::FromChinese(page->titleLab);
    panel.hasHeader = true;
    panel.whenClosed = [page] { page->closeBtnAc(); };
    page->dismiss = [shown = Ref<WebPagePanel>(panel)] {
        if (!shown || shown->closed) return;
        shown->whenClosed = nullptr;
        shown->Close();
    };
}

void ServiceViews::Ask(const Question& question, std::function<void(bool)> whenAnswered) {
    const auto answered = Once(std::move(whenAnswered));
    auto& box = PanelManager::PushPanel<MessagePopup>(PanelId::Message);
    const auto answer = [&box, answered](bool yes) {
        return [&box, answered, yes] {
            box.whenClosed = nullptr;
            box.Close();
            answered(yes);
        };
    };
    box.whenClosed = [answered] { answered(false); };  // by whatever else
    TellWhenGone(box, box.whenClosed);
    const auto ours = &Localization::FromChinese;
    box.Show(answer(true), question.no.empty() ? MessagePopup::Action() : answer(false), ours(question.text),
             ours(question.title));
    box.SetButtonLabels(ours(question.yes), ours(question.no));
}

void ServiceViews::ChoosePlace(const std::vector<Brindlekit::Place>& places, bool isLastMissing,
                               std::function<void(const Brindlekit::Text&)> answered) {
    placeAsker.Ask(places, isLastMissing, std::move(answered));
}

void ServiceViews::ShowBoards(const std::vector<Board>& boards, int time, std::function<void()> closed) {
    auto& panel = PanelManager::PushPanel<ScoresPanel>(PanelId::Scores);
    panel.Show(boards, time);
    panel.whenClosed = Once(std::move(closed));
    TellWhenGone(panel, panel.whenClosed);
}

void ServiceViews::ShowAchievements(const std::vector<std::string>& achieved, std::function<void()> closed) {
    auto& panel = PanelManager::PushPanel<AwardsPanel>(PanelId::Awards);
    panel.Show(achieved);
    panel.whenClosed = Once(std::move(closed));
    TellWhenGone(panel, panel.whenClosed);
}

void ServiceViews::Share(const ShareContent& what, std::function<void(ShareResult)> done) {
    if ((what.text + what.address + what.image + what.video).empty()) return done(ShareResult::Failed);
    done = Once(std::move(done));
    auto& panel = PanelManager::PushPanel<SharePanel>(PanelId::Share);
    panel.Show(what, done);
    TellWhenGone(panel, [done] { done(ShareResult::Cancelled); });
}

void ServiceViews::OpenAddress(const std::string& address) { Application::OpenUrl(address); }
