#include "game/services/sdk_bridge.h"
#include "engine/base/log.h"
#include "engine/base/type.h"
#include "game/services/back_ends.h"
#include "game/services/native/plug_in.h"
#include "game/services/sdk_callbacks.h"
#include "game/services/sdk_json.h"
#include "game/services/sdk_services_local.h"
#include "game/services/sdk_settings.h"

#include <fmt/format.h>

#include <cstdlib>

static constexpr auto defaultChannel = "desktop", fixedEvent = "game_event";
static constexpr int everyTime = 2;

SdkBridge::Text::Text(const Value::Map& parameters) : text(SdkJson::Serialize(parameters)) {}
SdkBridge::Text::Text(const Value& value) : text(SdkJson::Serialize(value)) {}

static SdkBridge& Bridge() { return OnDemand<SdkBridge>(); }

// What C gives back: a text is ours from then on.
static std::string FromC(char* text) {
    const std::unique_ptr<char, decltype(&std::free)> owner(text, std::free);
    return text ? text : "";
}
static bool FromC(bool flag) { return flag; }

template <class Result, class Call>
static Result Ask(const Call& call) {
    if constexpr (std::is_void_v<Result>) call();
    else return FromC(call());
}

#define OPERATION(android, nobody, result, facade, entry, parameters, arguments)                  \
    result SdkBridge::facade parameters {                                                         \
        Log(#facade);                                                                             \
        switch (Bridge().backEnd) {                                                               \
            case SdkBackEnd::Native: return Ask<result>([&] { return PlugIn::entry arguments; }); \
            case SdkBackEnd::Android: return android::facade arguments;                           \
            default: return nobody::facade arguments;                                             \
        }                                                                                         \
    }
#define ENTRY(result, facade, entry, parameters, arguments, ask) \
    OPERATION(SdkBridgeAndroid, SdkBridgeDefault, result, facade, entry, parameters, arguments)
#define API_ENTRY(result, facade, entry, parameters, arguments, ask) \
    OPERATION(SdkServicesAndroid, SdkServicesLocal, result, facade, entry, parameters, arguments)
#include "game/services/native/entries.h"

void SdkBridge::Log(const std::string& line) {
    if (Bridge().debugLogEnabled) LogNote("services: " + line);
}

void SdkBridge::EnsureReceivers() {
    SdkCallbacks::Instance();
    SdkServicesCallbacks::Instance();
}

// Start.
static Value List(const std::vector<std::string>& ids) { return Value::List(ids.begin(), ids.end()); }

std::string SdkBridge::BuildAdUnitsJson() {
    const SdkSettings* settings = SdkSettingsAsset::Load();
    if (!settings) return "{}";
    Value::Map units;
    units["bannerIds"] = List(settings->bannerAdUnitIds);
    units["interstIds"] = List(settings->interstitialAdUnitIds);
    units["videoIds"] = List(settings->videoAdUnitIds);
    units["rewardedInterstitiaIds"] = List(settings->rewardedInterstitialAdUnitIds);
    units["openIds"] = List(settings->openAdUnitIds);
    const std::string json = SdkJson::Serialize(units);
    Log("ad units: " + json);
    return json;
}

void SdkBridge::InitSdk() {
    EnsureReceivers();
    const SdkSettings* settings = SdkSettingsAsset::Load();
    if (!settings) {
        ::Log("sdk_settings.json is missing, so the game starts without the publisher's services");
        return;
    }
    InitSdkWithSettings(BuildAdUnitsJson(), settings->iosFacebookAppId, settings->appleAppId, settings->iosUmengAppKey,
                        GetChannel(), settings->iosPangleAppId);
}

void SdkBridge::InitSdkWithSettings(Text adUnitsJson, Text, Text appleAppId, Text umengAppKey, Text channel,
                                    Text pangleAppId) {
    const SdkSettings* settings = SdkSettingsAsset::Load();
    if (!settings) return;
    if (Bridge().backEnd == SdkBackEnd::Native) {
        PlugIn::_SetRepeatTimeWithTime(settings->autoRequestInterval);
        PlugIn::_InitUnityAdSdkWithAdUnitsJson(adUnitsJson, appleAppId, umengAppKey, Text(GetAttributionKey()), channel,
                                               pangleAppId);
        PlugIn::_InitServicesGameIDBaseUrl(settings->iosGameId.c_str(), settings->iosGameSecret.c_str(),
                                           GetServicesBaseUrl().c_str());
    } else if (Bridge().backEnd == SdkBackEnd::Android) {
        SdkBridgeAndroid::Call("main", "setRepeatTime", {settings->autoRequestInterval});
        SdkBridgeAndroid::Call("services", "initServices", {settings->iosGameId, settings->iosGameSecret});
        SdkBridgeAndroid::Call("services", "initAds",
                               {adUnitsJson.OrEmpty(), settings->androidFacebookAppId, GetAttributionKey(),
                                umengAppKey.OrEmpty(), channel.OrEmpty(), "", pangleAppId.OrEmpty()});
    }
}

std::string SdkBridge::GetChannel() {
    const SdkSettings* settings = SdkSettingsAsset::Load();
    const std::string channel = settings ? settings->umengChannel : "";
    return channel.find_first_not_of(" \t\r\n") == channel.npos ? defaultChannel : channel;
}

std::string SdkBridge::GetAttributionKey() { return ""; }  // the library's settings have one, if there is any

// More than asking.
void SdkBridge::LoadAndShowBannerAdWithAdPostion(BannerPosition position, int height) {
    const std::string name = MemberName(position);
    if (Bridge().backEnd == SdkBackEnd::Native) PlugIn::_LoadAndShowBannerAdWithAdPostion(name.c_str(), height);
    else LogNote(fmt::format("services: a banner at {}", name));
    if (Bridge().backEnd == SdkBackEnd::Android)
        SdkBridgeAndroid::Call("bridge", "LoadAndShowBannerAdWithAdPostion", {static_cast<int>(position), height});
}

void SdkBridge::CustomEventFixedName(const Value::Map& parameters) { CustomEvent(fixedEvent, parameters); }

void SdkBridge::ShowSystomGameCenter() { ShowSystomGameCenterWithLeaderboardId(nullptr, everyTime); }

void SdkBridge::DownLoadHighScoreWithTime(Text leaderboardId, int timeScope) {
    Log("DownLoadHighScoreWithTime");
    if (Bridge().backEnd == SdkBackEnd::Native) PlugIn::_DownLoadHighScoreWithTime(timeScope, leaderboardId);
    if (Bridge().backEnd == SdkBackEnd::Android)
        SdkBridgeAndroid::Call("bridge", "DownLoadHighScoreWithTime", {leaderboardId.OrEmpty(), timeScope});
}
