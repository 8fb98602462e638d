/*
 * Loads, shows and reports the full-screen ads, and runs the banner. Each full-screen kind is
 * described by one constant Kind, which the shared steps read: LoadNext picks a unit, Load asks
 * the network, Loaded keeps the ad, Show or the video methods hand it to Present, and Appeared,
 * Earned and Closed report what follows. offAutoRequest decides much of the way: when it is set,
 * the manager itself loads again after an ad closes and looks through the whole list of video
 * units. isShowingAD holds back the timed loading while an ad is on screen.
 */
#include "framework/ad_manager.h"
#include "framework/ads/ad_banner_vc.h"
#include "framework/ads/dw_rewarded_video.h"
#include "framework/analytics_manager.h"
#include "framework/core/border.h"
#include "framework/core/careful_views.h"
#include "framework/core/kit.h"
#include "framework/toolkit.h"
#include "framework/tools_manager.h"

#include <fmt/format.h>

namespace Brindlekit {

static const std::string notLoaded = "视频加载未成功，请稍后重试！";

// How the full-screen ads differ: where they are kept, and what is told of them.
struct AdManager::Kind {
    using Plain = void (AdManagerDelegate::*)();
    using WithReason = void (AdManagerDelegate::*)(const std::string&);

    FullScreenAd::Kind kind;
    const char* nothingToLoad;
    // Pointers to members of the manager, so that one set of methods serves the four kinds. They
    // are read as this->*kind.unitIds and so on.
    std::vector<std::string> AdManager::*unitIds;
    Rotation AdManager::*turn;
    Ad AdManager::*ad;
    // shouldReward is null for a kind that gives no reward. Earned and ImpressionRecorded use that
    // to tell the kinds apart.
    Plain didLoad, didAppear, didDisappear, shouldReward;
    WithReason didFailToLoad, didFailToPlay;
    struct {
        // A null name means that nothing is sent to analytics at that step, as Event skips it.
        const char *loaded, *failed, *shown, *closed;
    } events;
    // Goes to uploadPoint as the ad type and picks the event name there. Banners use 0.
    int revenueType;

    // Kinds are told apart by their address, as in &kind == &Kind::video, so pass them by
    // reference. A copy would match none of them. Being static, they also outlive the callbacks
    // that refer to them.
    static const Kind interstitial, video, videoInterstitial, appOpen;
};

using Told = AdManagerDelegate;

// The values go by position, so a field moved or added in the struct has to be moved or added in
// each of the four kinds.
const AdManager::Kind AdManager::Kind::interstitial = {
    FullScreenAd::Kind::Interstitial,
    "Korvane-插屏广告ID数组为空，无法加载",
    &AdManager::interstitialUnitIdsArr,
    &AdManager::interstitialTurn,
    &AdManager::interstitial,
    &Told::interstitialDidLoadAd,
    &Told::interstitialDidAppear,
    &Told::interstitialDidDisappear,
    nullptr,
    &Told::interstitialDidFailToLoadWithMsg,
    &Told::interstitialDidFailToLoadWithMsg,  // it has no other
    {"onInterstitialLoaded", "onInterstitialFailed", "onInterstitialShown", "onInterstitialDismissed"},
    1};

const AdManager::Kind AdManager::Kind::video = {
    FullScreenAd::Kind::RewardedVideo,
    "Korvane-激励视频广告ID数组为空，无法加载",
    &AdManager::rewardedVideoUnitIdsArr,
    &AdManager::videoTurn,
    &AdManager::rewardedAd,
    &Told::rewardedVideoDidLoadAd,
    &Told::rewardedVideoDidAppear,
    &Told::rewardedVideoDidDisappear,
    &Told::rewardedVideoAdShouldReward,
    &Told::rewardedVideoDidFailToLoadWithMsg,
    &Told::rewardedVideoAdDidFailToPlayWithMsg,
    {"onRewardedVideoLoadSuccess", "onRewardedVideoLoadFailure", "onRewardedVideoStarted", "onRewardedVideoClosed"},
    2};

// Closing one is told to the delegate but has no event of its own, hence the null at the end of
// the names.
const AdManager::Kind AdManager::Kind::videoInterstitial = {
    FullScreenAd::Kind::RewardedInterstitial,
    "Korvane-当前插屏激励视频广告数组为空，加载失败",
    &AdManager::rewardedInterstitialUnitIdsArr,
    &AdManager::videoInterstitialTurn,
    &AdManager::rewardedInterstitialAd,
    &Told::rewardedInterstitialDidLoadAd,
    &Told::rewardedInterstitialDidAppear,
    &Told::rewardedInterstitialDidDisappear,
    &Told::rewardedInterstitialAdShouldReward,
    &Told::rewardedInterstitialDidFailToLoadWithMsg,
    &Told::rewardedInterstitialAdDidFailToPlayWithMsg,
    {"onRewardedInterstitialLoadSuccess", "onRewardedInterstitialLoadFailure", "onRewardedInterstitialShown", nullptr},
    4};

const AdManager::Kind AdManager::Kind::appOpen = {
    FullScreenAd::Kind::AppOpen,
    "Korvane-加载失败，当前开屏广告数组为空",
    &AdManager::appOpenUnitIdsArr,
    &AdManager::appOpenTurn,
    &AdManager::appOpenAd,
    &Told::appOpenAdDidLoad,
    &Told::appOpenAdDidAppear,
    &Told::appOpenAdDidDisappear,
    nullptr,
    &Told::appOpenAdDidFailToLoadWithMsg,
    &Told::appOpenAdDidFailToPlayWithMsg,
    {"onAppOpenLoadSuccess", "onAppOpenLoadFailure", "onAppOpenAdShown", "onAppOpenAdDismissed"},
    3};

static void Event(const char* name, const Json& parameters) {
    if (name) AnalyticsManager::customEventWithKey(name, WriteJson(parameters));
}

// Units take turns: A, B, C, A ...
std::string AdManager::Next(const std::vector<std::string>& ids, Rotation& turn) {
    // With A, B, C the index goes 0, 1, 2, and then 2 + 1 >= 3 starts again at 0. An empty id
    // means that no turn was taken yet. An empty list gives an empty id and leaves the turn as it
    // was.
    if (ids.empty()) return "";
    const bool isFirst = turn.id.empty() || turn.index + 1 >= static_cast<int>(ids.size());
    turn.index = isFirst ? 0 : turn.index + 1;
    turn.id = ids[static_cast<std::size_t>(turn.index)];
    return turn.id;
}

std::string AdManager::Next(const Kind& kind) { return Next(this->*kind.unitIds, this->*kind.turn); }

void AdManager::LoadNext(const Kind& kind) {
    // Dropped before the request goes out, so showing one before the new answer finds nothing,
    // rather than the earlier ad.
    if (&kind == &Kind::appOpen) appOpenAd.reset();  // from now on the last one no longer counts
    if ((this->*kind.unitIds).empty()) Log(kind.nothingToLoad);
    else Load(kind, Next(kind));
}

void AdManager::Load(const Kind& kind, const std::string& unitId) {
    // This sets the id but not the index. With A, B, C and index 0, loading C by its id makes C
    // the current id, yet the next turn is still B.
    if (&kind != &Kind::videoInterstitial) (this->*kind.turn).id = unitId;  // those only take turns when asked for
    Shared<AdNetwork>().Load(
        unitId, [this, &kind, unitId](const Ad& ad, const std::string& reason) { Loaded(kind, unitId, ad, reason); });
}

void AdManager::Loaded(const Kind& kind, const std::string& unitId, const Ad& ad, const std::string& reason) {
    if (ad) {
        // There is one place for each kind, so a new ad replaces the one before it. Videos are
        // also handed to DwRewardedVideo under their unit, which is where the video methods look
        // them up.
        this->*kind.ad = ad;
        if (&kind == &Kind::video) DwRewardedVideo::loadRewardedVideoAdWithAdUnitID(unitId, ad);
        Tell(delegate, kind.didLoad);
    } else {
        LogDebug("Korvane-" + reason);
        // After a failed load the other kinds keep the ad they had, if there was one.
        if (&kind == &Kind::videoInterstitial) rewardedInterstitialAd.reset();
        // While offAutoRequest is set, the delegate hears only of interstitials that failed. The
        // other kinds leave just the log line and the event.
        if (!offAutoRequest || &kind == &Kind::interstitial) Tell(delegate, kind.didFailToLoad, reason);
    }
    Event(ad ? kind.events.loaded : kind.events.failed, {{"adUnitId", unitId}});
}

// Loading by itself.
void AdManager::openAutoLoadAd() {
    // Zero stands for not set. It has to be filled in before the timer below takes it as its
    // interval.
    if (repeatTime == 0) repeatTime = 120;
    checkAllVideoAdState();
    // A second call replaces the timer, so two of them never run side by side.
    TheKit().timers.Cancel(repeatTimer);
    repeatTimer = TheKit().timers.Every(static_cast<double>(repeatTime), [this] { checkAllVideoAdState(); });
    beginLoadDate = now();
}

void AdManager::checkAllVideoAdState() {
    // Appeared sets this flag. Closed clears it, and so does a failure after the ad has appeared.
    if (isShowingAD) {
        LogDebug("Korvane-an ad is on screen");
        return;
    }
    const Date time = now();
    // Before openAutoLoadAd has noted a start, the present time stands in for it, and the two
    // dates compared are the same.
    if (dw_compareSmallDate(beginLoadDate.value_or(time), time, static_cast<float>(maxValidateTime))) {
        mpb_autoLoadAds();
        return;
    }
    // These kinds keep one ad for the whole list, so the units are asked for only while that one
    // can't be shown, and each one loaded takes the place of the last.
    for (const Kind* kind : {&Kind::interstitial, &Kind::videoInterstitial})
        for (const std::string& each : this->*kind->unitIds)
            if (!CanPresent(this->*kind->ad)) Load(*kind, each);
    // Videos are kept by unit, so here each unit is checked for itself.
    for (const std::string& each : rewardedVideoUnitIdsArr)
        if (!DwRewardedVideo::hasAdAvailableForAdUnitID(each)) Load(Kind::video, each);
}

void AdManager::mpb_autoLoadAds() {
    // Unlike the check above, this asks for the first unit even if an ad is ready.
    for (const Kind* kind : {&Kind::interstitial, &Kind::videoInterstitial})
        if (!(this->*kind->unitIds).empty()) Load(*kind, (this->*kind->unitIds).front());
    for (const std::string& each : rewardedVideoUnitIdsArr)
        if (!DwRewardedVideo::hasAdAvailableForAdUnitID(each)) Load(Kind::video, each);
    // Has to come after the loop, because Load moves the turn along. If A and B were both asked
    // for, the id is B by now, and this puts it back to A.
    videoTurn = {.id = rewardedVideoUnitIdsArr.empty() ? "" : rewardedVideoUnitIdsArr.front()};
}

void AdManager::addTimeoutByType(Timeout type) {
    // The timer isn't cancelled by an answer. It looks at the ad when it fires, so one kept from
    // an earlier load also prevents the message. The request itself goes on, and a late ad is
    // still kept.
    TheKit().timers.After(static_cast<double>(timeOut), [this, type] {
        const bool isVideo = type == Timeout::RewardedVideo;
        const Kind& kind = isVideo ? Kind::video : Kind::interstitial;
        if (!CanPresent(this->*kind.ad))
            Tell(delegate, kind.didFailToLoad, std::string(isVideo ? "请求激励视频广告超时" : "请求插屏广告超时"));
    });
}

// Banners.
void AdManager::loadAndShowBannerAdWithFrame(const Rectangle& frame) {
    if (bannerUnitIdsArr.empty()) {
        Log("Korvane-Banner广告ID数组为空，无法加载");
        return;
    }
    adBannerVC = std::make_shared<AdBannerVC>(frame);  // the last one is seen until this one is loaded
    // The unit and both handlers are set before startLoadAd, since the banner calls them without
    // checking that they are there.
    adBannerVC->adUnitID = Next(bannerUnitIdsArr, bannerTurn);
    adBannerVC->callBackBlock = [this](int event, const std::string& text) { BannerEvent(event, text); };
    // Keeps its own copy of the unit, so the revenue stays with it when bannerTurn moves on.
    adBannerVC->krPaidEventHandler = [this, unitId = adBannerVC->adUnitID](const AdValue& value) {
        uploadPoint(value, 0, unitId, "");
    };
    adBannerVC->startLoadAd();
}

void AdManager::BannerEvent(int event, const std::string& text) {
    const Json unit = {{"adUnitId", bannerTurn.id}};
    switch (event) {
        case AdBannerVC::Failed:
            Tell(delegate, &Told::bannerDidFailToLoadWithMsg, text);
            Event("onBannerFailed", unit);
            break;
        case AdBannerVC::Received:
            Tell(delegate, &Told::bannerDidLoadAd);
            Event("onBannerLoaded", unit);
            break;
        case AdBannerVC::Tapped:
            Tell(delegate, &Told::bannerDidReceiveTapEvent);
            Event("onBannerClicked", unit);
            break;
        case AdBannerVC::Impression:
            // The text is the JSON that the banner wrote for this impression. It goes out
            // unchanged to the delegate and to analytics.
            Tell(delegate, &Told::mopubAdIncomeDataWithJsonStr, text);
            AnalyticsManager::customEventWithKey("ImpressionData", text);
            break;
    }
}

void AdManager::hiddenBannerAd() {
    // The field is emptied first, so a later resize finds no banner to load again. Without a
    // banner nothing happens.
    if (const auto banner = std::exchange(adBannerVC, nullptr)) banner->Hide();
}

// Asking for them.
void AdManager::loadInterstitialAd() { LoadNext(Kind::interstitial); }
void AdManager::loadRewardedVideoAd() { LoadNext(Kind::video); }
void AdManager::loadRewardedInterstitialAd() { LoadNext(Kind::videoInterstitial); }
void AdManager::loadAppOpenAd() { LoadNext(Kind::appOpen); }

bool AdManager::hasRewardedVideoWithAdID(const std::string& id) const {
    return DwRewardedVideo::hasAdAvailableForAdUnitID(id);
}

bool AdManager::hasRewardedVideo() {
    // While offAutoRequest is false only the unit whose turn it is counts. Otherwise one ready
    // unit in the list is enough: with A empty and B ready the answer is true.
    bool isReady = !offAutoRequest && hasRewardedVideoWithAdID(videoTurn.id);
    for (const std::string& each : rewardedVideoUnitIdsArr) isReady |= offAutoRequest && hasRewardedVideoWithAdID(each);
    LogDebug(std::string("Korvane-") + (isReady ? "有" : "无"));
    // Asking also tells the delegate the state of each unit, such as {"A":false,"B":true},
    // whatever the answer is.
    Tell(delegate, &Told::rewardedVideoStatesWithJsonStr, mopub_idsStatesArr());
    return isReady;
}

std::string AdManager::mopub_idsStatesArr() const {
    Json states = Json::object();
    for (const std::string& each : rewardedVideoUnitIdsArr) states[each] = hasRewardedVideoWithAdID(each);
    return WriteJson(states);
}

// Showing them.
void AdManager::Show(const Kind& kind, const Controller& controller) {
    if (CanPresent(this->*kind.ad)) {
        Present(kind, this->*kind.ad, controller);
        return;
    }
    // A failed show starts a load for the next time, except for interstitials while offAutoRequest
    // is false. The ad isn't shown by itself when it arrives, so the caller has to ask again.
    if (offAutoRequest || &kind != &Kind::interstitial) LoadNext(kind);
    Tell(delegate, kind.didFailToPlay, notLoaded);
}

void AdManager::showInterstitialAdWithViewController(const Controller& controller) {
    Show(Kind::interstitial, controller);
}
void AdManager::showRewardedInterstitialAdWithViewController(const Controller& controller) {
    Show(Kind::videoInterstitial, controller);
}
void AdManager::showAppOpenAdWithViewController(const Controller& controller) { Show(Kind::appOpen, controller); }

// There is one video for each unit.
void AdManager::showRewardedVideoAdWithViewController(const Controller& controller) {
    if (!offAutoRequest) {
        const bool isReady = hasRewardedVideoWithAdID(videoTurn.id);
        // If the unit isn't ready the delegate hears twice: here that loading failed, and from the
        // call below that playing failed. That call also starts the new load.
        if (!isReady) Tell(delegate, &Told::rewardedVideoDidFailToLoadWithMsg, notLoaded);
        showRewardedVideoAdWithViewController(controller, videoTurn.id);
        return;
    }
    // The first video that can be shown wins, and the units before it are loaded again. With A, B,
    // C and only B ready, A is asked for, B is shown and C is left alone.
    for (const std::string& each : rewardedVideoUnitIdsArr) {
        if (const Ad ad = DwRewardedVideo::selectedRewardForAdUnitID(each); CanPresent(ad)) {
            Present(Kind::video, ad, controller);
            return;
        }
        Load(Kind::video, each);
    }
    Tell(delegate, &Told::rewardedVideoAdDidFailToPlayWithMsg, notLoaded);
}

void AdManager::showRewardedVideoAdWithViewController(const Controller& controller, const std::string& videoID) {
    if (const Ad ad = DwRewardedVideo::selectedRewardForAdUnitID(videoID); CanPresent(ad)) {
        Present(Kind::video, ad, controller);
        return;
    }
    Load(Kind::video, videoID);
    Tell(delegate, &Told::rewardedVideoAdDidFailToPlayWithMsg, notLoaded);
}

void AdManager::Present(const Kind& kind, const Ad& ad, const Controller& controller) {
    // Marked before it is handed over. The failed callback takes the mark back if the ad never
    // appeared.
    ad->isUsed = true;
    // The callbacks hold the ad by value, so it stays alive even if a new load replaces it in the
    // manager meanwhile.
    const auto when = [&](void (AdManager::*happened)(const Kind&, const Ad&)) {
        return Once([this, &kind, ad, happened] { (this->*happened)(kind, ad); });
    };
    const auto failed = Once([this, &kind, ad](const std::string& reason) {
        // A failure before the ad appeared makes it unused again. One after that leaves it used,
        // and also ends the time on screen that Appeared began.
        ad->isUsed = ad->hasAppeared;
        if (ad->hasAppeared) isShowingAD = false;
        Tell(delegate, kind.didFailToPlay, reason);
        if (&kind == &Kind::video)
            Event("onRewardedVideoPlaybackError",
                  {{"adUnitId", ad->unitId}, {"sourceId", getVideoIdFromUserDefaults().value_or("")}});
    });
    (controller ? std::make_shared<CarefulViews>(controller) : Unitls::getRootViewController())
        ->PresentAd({.kind = kind.kind,
                     .unitId = ad->unitId,
                     .appeared = when(&AdManager::Appeared),
                     .earned = when(&AdManager::Earned),
                     .closed = when(&AdManager::Closed),
                     .failed = failed});
}

// Ads of the start have no other name than that of their answer.
static std::string IdOf(FullScreenAd::Kind kind, const LoadedAd& ad) {
    return kind == FullScreenAd::Kind::AppOpen ? ad.responseId : ad.unitId;
}

void AdManager::Appeared(const Kind& kind, const Ad& ad) {
    isShowingAD = ad->hasAppeared = true;
    Tell(delegate, kind.didAppear);
    Event(kind.events.shown, {{"adUnitId", IdOf(kind.kind, *ad)}});
    ImpressionRecorded(kind, ad);
    // Revenue goes by the unit even for ads of the start, whose events carry the response id
    // instead.
    uploadPoint(Shared<AdNetwork>().Earned(*ad), kind.revenueType, ad->unitId, ad->network);
}

void AdManager::Earned(const Kind& kind, const Ad& ad) {
    if (!kind.shouldReward) return;
    Tell(delegate, kind.shouldReward);
    if (&kind == &Kind::video)
        Event("onRewardedVideoCompleted",
              {{"adUnitId", ad->unitId}, {"sourceId", getVideoIdFromUserDefaults().value_or("")}});
}

void AdManager::Closed(const Kind& kind, const Ad& ad) {
    isShowingAD = false;
    Tell(delegate, kind.didDisappear);
    Json parameters = {{"adUnitId", IdOf(kind.kind, *ad)}};
    if (&kind == &Kind::interstitial) parameters["sourceId"] = getInterstitialIdFromUserDefaults().value_or("");
    Event(kind.events.closed, parameters);
    // Ads of the start are not loaded again here, whatever offAutoRequest says.
    if (!offAutoRequest || &kind == &Kind::appOpen) return;
    // A video is replaced by one of the same unit, as each unit keeps its own. The other kinds
    // move on to the next unit.
    if (&kind == &Kind::video) Load(kind, ad->unitId);
    else LoadNext(kind);
}

void AdManager::ImpressionRecorded(const Kind& kind, const Ad& ad) {
    Json data = Json::object();
    // Kinds with a reward send the ad's metadata and interstitials send only their unit. An ad of
    // the start sends an empty object.
    if (kind.shouldReward) data = ad->metadata;
    else if (&kind == &Kind::interstitial) data["AdId"] = ad->unitId;
    data.erase("fullScreenContentDelegate");
    const std::string text = WriteJson(data);
    AnalyticsManager::customEventWithKey("admobAddata", text);
    Tell(delegate, &Told::mopubAdIncomeDataWithJsonStr, text);
}

}
