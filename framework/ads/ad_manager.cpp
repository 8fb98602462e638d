/*
 * Sets up the ad manager and ties it to the program around it. initAdWithAdUnitsJson reads the
 * unit lists and starts the event services, then a timer runs initAdWithCountries, which starts
 * the ad network and asks for the configuration. initServicesGameID connects the publisher's
 * servers, whose answers arrive in the one callback set by HearServices. Hear passes on what the
 * program goes through, from becoming active to its end. Unit lists, adConfigM and the revenue
 * threshold are shared with the loading and revenue code.
 */
#include "framework/ad_manager.h"
#include "framework/ads/ad_banner_vc.h"
#include "framework/analytics_manager.h"
#include "framework/core/border.h"
#include "framework/core/kit.h"
#include "framework/kr_apis_manager.h"
#include "framework/local_data_m.h"
#include "framework/platform/attribution.h"
#include "framework/platform/event_services.h"
#include "framework/toolkit.h"
#include "framework/tools_manager.h"
#include "framework/web/wire.h"

#include <fmt/format.h>

#include <cstdlib>

namespace Brindlekit {

// Holds until a ConfigSync answer brings another one. uploadPoint compares the summed revenue with
// it.
static constexpr double defaultThreshold = 0.01;

AdManager& AdManager::sharedManager() { return Shared<AdManager>(); }

AdManager::AdManager() {
    Kit& kit = TheKit();
    // Both hooks keep a plain this, so the manager has to live as long as the kit may call them.
    kit.moments.push_back([this](Moment moment) { Hear(moment); });
    kit.crashGuard = [this](const Json& mistake) { dealwithCrashMessage(mistake); };
}

AdManager::~AdManager() = default;

void AdManager::setIsDebug(bool on) { isDebug = LocalDataM::sharedM().needDebugLog = on; }

std::string AdModel::adLoadedTimeStr() const {
    // The time is cut to whole seconds, not rounded. No time gives an empty text.
    if (!adLoadedTime) return "";
    return dw_stringWithDate(Date(std::chrono::seconds(static_cast<std::int64_t>(*adLoadedTime))), dw_ymdHmsFormat);
}

// A list that isn't there, or is none, changes nothing.
static void ReadUnits(const Json& units, const char* key, std::vector<std::string>& ids) {
    // From ["a", 5, "b"] the units a and b are taken. An empty list, a plain text or a missing key
    // leaves ids as it was.
    const Json list = units.is_object() ? units.value(key, Json()) : Json();
    std::vector<std::string> found;
    if (list.is_array())
        for (const Json& each : list)
            if (each.is_string()) found.push_back(each);
    if (!found.empty()) ids = found;
}

void AdManager::initAdWithAdUnitsJson(const std::string& adUnits, const Text& appAppleId, const Text& umengId,
                                      const std::string& appsFlyerKey, const std::string& channel,
                                      const std::string& pangleAppID) {
    adConfigM = {.fb_id = Setting("facebookAppId"),
                 .admob_id = Setting("admobId"),
                 .ad_ids = adUnits,
                 .umeng_id = umengId.value_or("")};
    // Only the copy kept for CheckParameters loses its line breaks. The parsing below reads the
    // text as it was given.
    std::erase(adConfigM.ad_ids, '\n');
    const Json units = convertJsonStringToNSDictionary(adUnits).value_or(Json::object());
    ReadUnits(units, "bannerIds", bannerUnitIdsArr);
    ReadUnits(units, "interstIds", interstitialUnitIdsArr);
    ReadUnits(units, "videoIds", rewardedVideoUnitIdsArr);
    ReadUnits(units, "rewardedInterstitiaIds", rewardedInterstitialUnitIdsArr);
    ReadUnits(units, "openIds", appOpenUnitIdsArr);
    // Overwrites what setIsDebug has put there, so a call to setIsDebug has to come after this one
    // to last.
    LocalDataM::sharedM().needDebugLog = NumberIn(units, "NeedDebugLog");

    // The lists are filled by now, which matters because initAdWithCountries may load from them
    // once the network has started.
    TheKit().timers.After(0, [this] { initAdWithCountries(); });
    EventServices& events = Shared<EventServices>();
    Attribution& attribution = Shared<Attribution>();
    // Both handlers are in place before attribution starts, so that no early answer is lost.
    attribution.onConversionData = [this](const Json& data) { ConversionData(data); };
    attribution.onFailure = [](const std::string& reason) {
        Log("Korvane-AppsFlyer " + reason);
        AnalyticsManager::customEventWithKey("onConversionDataFail", WriteJson({{"conversionData", reason}}));
    };
    // Without an app id neither the AppsFlyer events nor attribution are started here. With one,
    // an empty key falls back to the setting.
    if (appAppleId) {
        events.Start(EventServices::Service::AppsFlyer, appsFlyerKey.empty() ? Setting("appsFlyerKey") : appsFlyerKey,
                     "");
        attribution.Start();
    } else {
        LogDebug("Korvane-AppsFlyerSDK needs an app id");
    }
    if (umengId) events.Start(EventServices::Service::Umeng, *umengId, channel);
    events.Start(EventServices::Service::Firebase, "", "");
    // Only when no units were handed in are they fetched, after the services have been started.
    if (adUnits.empty()) fireBaseFetchAndActivate();
    LogDebug(pangleAppID.empty() ? "Korvane-Pangle needs an app id" : "Korvane-Pangle started");
}

void AdManager::initAdWithCountries() {
    // Zero stands for not set, so a timeOut chosen beforehand is kept. maxValidateTime is set anew
    // whatever it was.
    if (timeOut == 0) timeOut = 30;
    maxValidateTime = 1800;
    Shared<AdNetwork>().Start([this] {
        // The first loads wait until the network has started, and are made only when
        // offAutoRequest is set.
        if (offAutoRequest) mpb_autoLoadAds();
    });
    LocalDataM::sharedM().totalAdsRevenueOverPoint = defaultThreshold;
    WhenAllowed("configuration", [] { KRApisManager::sharedManager().configSyncWithAppVer("0", 0); });
    HearServices();
}

void AdManager::fireBaseFetchAndActivate() {
    Shared<EventServices>().Fetch([this](const std::optional<Json>& values) {
        // Without values the units and times stay as they are.
        if (!values) {
            Log("Korvane-提取新值失败");
            return;
        }
        // The value is divided by 1000 to match the 1800 used at the start: 3600000 becomes 3600.
        // Zero keeps the present time.
        if (const int time = NumberIn(*values, "maxValidateTime")) maxValidateTime = time / 1000;
        // The units are JSON text inside the values, so they are parsed once more. Only banners,
        // interstitials and videos are read from it.
        const Json units = convertJsonStringToNSDictionary(TextIn(*values, "mopubIds")).value_or(Json());
        ReadUnits(units, "bannerIds", bannerUnitIdsArr);
        ReadUnits(units, "interstIds", interstitialUnitIdsArr);
        ReadUnits(units, "videoIds", rewardedVideoUnitIdsArr);
        if (offAutoRequest) mpb_autoLoadAds();
    });
}

// The publisher's services.
void AdManager::initServicesGameID(const std::string& gameID, const std::string& gameSecret, Flag isDebug) {
    // feedbackSubmitWithMsg looks for this id later and refuses to send without it.
    TheKit().defaults.Set("GameID", gameID);
    setBaseUrlToUserDefaultsWithObj(Setting(isDebug ? "testGameApi" : "overseasApi"));
    KRApisManager::sharedManager().initSDKWithGameID(gameID, gameSecret, isDebug);
    CheckParameters();
}

void AdManager::initServicesGameID(const std::string& gameID, const std::string& gameSecret,
                                   const std::string& baseUrl) {
    TheKit().defaults.Set("GameID", gameID);
    setBaseUrlToUserDefaultsWithObj(baseUrl.empty() ? Setting("overseasApi") : baseUrl);
    KRApisManager::sharedManager().initSDKWithGameID(gameID, gameSecret, baseUrl);
    CheckParameters();
}

void AdManager::CheckParameters() {
    if (TheKit().options.goesOn) return;
    WhenAllowed("parameters", [this] {
        // adConfigM is read when this runs, not when it is asked for. initAdWithAdUnitsJson has to
        // have filled it by then for its ids to be sent.
        KRApisManager::sharedManager().checkGameParamWithFbID(adConfigM.fb_id, adConfigM.admob_id, adConfigM.ad_ids,
                                                              adConfigM.umeng_id);
    });
}

// One ear for both answers that we wait for.
void AdManager::HearServices() {
    // There is one callback for the whole service, so setting it replaces the one before. Calling
    // this again does no harm.
    KRApisManager::sharedManager().apiCallBackBlock = [this](int code, const std::string& method, const Text& json,
                                                             const std::optional<Error>& error) {
        // Feedback is passed on whatever its code, as the delegate also waits for failures. A
        // configuration counts only with code 200.
        if (method == "FeedbackSubmit") FeedbackAnswered(code, json, error);
        if (method != "ConfigSync" || code != 200) return;
        const Json answer = convertJsonStringToNSDictionary(json).value_or(Json::object());
        const Json data = answer.value("data", Json::object());
        // Data that is a list or null gives an empty key, and with it the default. A text such as
        // "0.05" becomes 0.05.
        const std::string key = data.is_object() ? TextIn(data.value("Map", Json()), "adrevenuekey") : "";
        if (key.empty()) Log("Korvane-adrevenuekey为空，使用本地默认值");
        LocalDataM::sharedM().totalAdsRevenueOverPoint = key.empty() ? defaultThreshold : std::atof(key.c_str());
    };
}

void AdManager::feedbackSubmitWithMsg(const std::string& message, const std::string& contact,
                                      const std::string& documentInfo) {
    // Without a game id or secret nothing is sent, and the delegate gets the reason at once in
    // place of an answer.
    if (!isEffective(TheKit().defaults.GetText("GameID")) || TheKit().gameSecret.empty()) {
        Tell(delegate, &AdManagerDelegate::feedBackSubmitComplectedWithJsonStr,
             WriteJson({{"NSLocalizedDescription", noGameId}}, 2));
        return;
    }
    const std::string& version = TheKit().options.version;
    KRApisManager::sharedManager().feedbackSubmitWithAppVer(version.empty() ? "0" : version, message, contact,
                                                            documentInfo);
    // Feedback may be sent before initAdWithCountries has run, so the callback is set here as
    // well.
    HearServices();
}

void AdManager::FeedbackAnswered(int code, const Text& json, const std::optional<Error>& error) {
    // The server's text comes first, then the description of the error, then nothing. With code
    // 200 it goes on as it is, otherwise it is wrapped, as in {"Code":500,"Msg":"..."}.
    const std::string message = json ? *json : error ? error->description : "";
    Tell(delegate, &AdManagerDelegate::feedBackSubmitComplectedWithJsonStr,
         code == 200 ? message : WriteJson({{"Code", code}, {"Msg", message}}, 2));
}

// What the program goes through.
void AdManager::Hear(Moment moment) {
    if (!hearsMoments) return;
    KRApisManager& api = KRApisManager::sharedManager();
    const std::string user = api.getUserId().value_or("");
    switch (moment) {
        case Moment::BecameActive: dwAppBecomeActive(); break;
        case Moment::EnteredBackground: api.dataReportWithEventName("inactive", user, "进入后台"); break;
        case Moment::WillTerminate: dwAppWillTerminate(); break;
        case Moment::Resized:
            // The banner works out its place again from the frame and window it began with, and
            // drops answers to earlier requests.
            if (adBannerVC) adBannerVC->startLoadAd();
            break;
        case Moment::MemoryWarning:
            // From here on Hear returns at its first line, so later moments, the end of the
            // program included, are no longer passed on. Emptying the guard does the same for
            // crash messages.
            hearsMoments = false;
            TheKit().crashGuard = {};
            break;
    }
}

void AdManager::dwAppBecomeActive() {
    Shared<EventServices>().BecameActive();
    WhenAllowed("active", [] {
        KRApisManager& api = KRApisManager::sharedManager();
        api.dataReportWithEventName("active", api.getUserId().value_or(""), "进入前台");
    });
    const Text id = Unitls::getDeviceIDFA();
    // Whether there is an id decides both this flag and the name of the event below.
    isCanGetIDFA = id.has_value();
    AnalyticsManager::customEventWithKey(
        id ? "AttAllow" : "AttNotAllow",
        WriteJson({{"IDFA", id.value_or("")}, {"AppsFlyerID", Shared<Attribution>().DeviceId()}}));
    Shared<Attribution>().Start();
}

void AdManager::dwAppWillTerminate() {
    KRApisManager& api = KRApisManager::sharedManager();
    // The exit report is made first, so that it is already on its way when FinishLast is called.
    api.dataReportWithEventName("exit", api.getUserId().value_or(""), "退出");
    TheKit().defaults.Write();  // the next start may already read them
    TheKit().web.FinishLast(5);
}

void AdManager::openURL(const std::string& address) {
    // Only the log gets the address without its query. Attribution gets the whole of it.
    LogDebug("Korvane-openURL " + WithoutQuery(address));
    Shared<Attribution>().OpenUrl(address);
}
void AdManager::continueUserActivity(const std::string& address) { openURL(address); }
void AdManager::fbAdvertiserTrackingEnabled() const { Log(isCanGetIDFA ? "YES" : "NO"); }

void AdManager::dealwithCrashMessage(const Json& mistake) {
    AnalyticsManager::customEventWithKey("KrCrashReport", WriteJson(mistake, 2));
    LogDebug("Korvane-crash reason: " + WriteJson(mistake));
}

}
