#include "game/ui/popups/services/service_views.h"
#include "engine/scene/prefab.h"
#include "engine/side_world.h"
#include "engine/system/application.h"
#include "framework/web_view_vc.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/services/ad_show.h"

using namespace Brindlekit;

static constexpr auto showPrefab = "prefabs/ui/services/show.json";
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

void ServiceViews::ChangeShows() {
    if (show && show->isOver) End();
    else if (isWaiting) Begin();
}

void ServiceViews::Begin() {
    isWaiting = false;
    const bool hasPrize =
        ad.kind == FullScreenAd::Kind::RewardedVideo || ad.kind == FullScreenAd::Kind::RewardedInterstitial;
    const bool stopsTheGame = ad.kind != FullScreenAd::Kind::AppOpen;
    GameObject& object = stopsTheGame ? SideWorld::Open(showPrefab) : Spawn(showPrefab);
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

void ServiceViews::ShowBanner(const std::string&, const Brindlekit::Rectangle&, std::function<void()>) {}
void ServiceViews::HideBanner() {}

// Pages.
void ServiceViews::ShowPage(std::shared_ptr<WebViewVC> page) {
    OpenAddress(page->loadUrlStr);
    page->viewDidLoad();
}

void ServiceViews::Ask(const Question& question, std::function<void(bool)> answered) {
    auto& box = PanelManager::PushPanel<MessagePopup>(PanelId::Message);
    const auto answer = [&box, answered](bool yes) {
        return [&box, answered, yes] {
            box.Close();
            answered(yes);
        };
    };
    box.Show(answer(true), question.no.empty() ? MessagePopup::Action() : answer(false), question.text, question.title);
    box.SetButtonLabels(question.yes, question.no);
}

void ServiceViews::ShowBoards(const std::vector<Board>&, int, std::function<void()> closed) { closed(); }

void ServiceViews::Share(const ShareContent& what, std::function<void(ShareResult)> done) {
    if (!what.image.empty()) Application::KeepPicture(what.image);
    done(ShareResult::Completed);
}

void ServiceViews::OpenAddress(const std::string& address) { Application::OpenUrl(address); }
