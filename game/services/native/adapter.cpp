#include "game/services/native/adapter.h"
#include "engine/base/log.h"
#include "engine/scene/messages.h"
#include "framework/analytics_manager.h"
#include "framework/push_manager.h"
#include "framework/toolkit.h"
#include "game/services/native/plug_in.h"
#include "game/services/sdk_callbacks.h"

#include <cstdlib>
#include <cstring>

using namespace Brindlekit;

static constexpr auto theSave = "GameData";  // the name of a saved game that has none

const std::shared_ptr<BrindlekitUnityAdapter>& BrindlekitUnityAdapter::Shared() {
    static const auto adapter = std::make_shared<BrindlekitUnityAdapter>();
    return adapter;
}

// Each manager tells its answers to whoever asked last.
static AdManager& Ads() { return AdManager::sharedManager(); }
static ToolsManager& Tools() { return ToolsManager::sharedM(); }
static KRApisManager& Api() { return KRApisManager::sharedManager(); }
static LoginManager& SignIn() {
    LoginManager::shareM().delegate = BrindlekitUnityAdapter::Shared();
    return LoginManager::shareM();
}
static UnitlsManager& Pages() {
    UnitlsManager::shareM().delegate = BrindlekitUnityAdapter::Shared();
    return UnitlsManager::shareM();
}
static GameCenterManager& Scores() {
    GameCenterManager::shareM().delegate = BrindlekitUnityAdapter::Shared();
    return GameCenterManager::shareM();
}

template <class Address>
static void StartServices(const std::string& gameId, const std::string& gameSecret, const Address& where) {
    Api().delegate = BrindlekitUnityAdapter::Shared();
    Ads().initServicesGameID(gameId, gameSecret, where);
}

static void StartAds(const std::string& units, const Text& appAppleId, const Text& umengId,
                     const std::string& appsFlyerKey, const std::string& channel, const std::string& pangleAppId) {
    Ads().delegate = BrindlekitUnityAdapter::Shared();
    Ads().initAdWithAdUnitsJson(units, appAppleId, umengId, appsFlyerKey, channel, pangleAppId);
}

static void ShareText(const std::string& message) {
    Unitls::getRootViewController()->Share({.text = message}, [](ShareResult result) {
        LogNote(result == ShareResult::Completed ? "completed" : "cancled");
    });
}

Rectangle BrindlekitUnityAdapter::BannerFrame(const std::string& position, int height) {
    static constexpr double width = 320, top = 20, notchedTop = 44;
    const nlohmann::ordered_json device = Tools().getDeviceInfo();
    const double screenWidth = device["ScreenWidth"], screenHeight = device["ScreenHeight"];
    if (height != 50 && height != 90 && height != 250 && height != 280) height = 50;
    const double middle = (screenWidth - width) * 0.5, right = screenWidth - width;
    const double above = IsNotched() ? notchedTop : top, below = screenHeight - height;
    const std::tuple<const char*, double, double> places[] = {
        {"TopLeft", 0, above},        {"TopCenter", middle, above},
        {"TopRight", right, above},   {"Centered", middle, screenHeight * 0.5 - height * 0.5},
        {"BottomLeft", 0, below},     {"BottomCenter", middle, below},
        {"BottomRight", right, below}};
    for (const auto& [name, x, y] : places)
        if (name == position) return {x, y, width, static_cast<double>(height)};
    return {};
}

static void ShowBanner(BrindlekitUnityAdapter::Text position, int height) {
    if (position.text) Ads().loadAndShowBannerAdWithFrame(BrindlekitUnityAdapter::BannerFrame(position, height));
}

void BrindlekitUnityAdapter::showAlertWithTitle(const std::string& message) {
    Unitls::getRootViewController()->Ask({.text = message, .yes = "确定"}, [](bool) {});
}

template <class... Values>
static void Ignore(const Values&...) {}

#define ENTRY(result, facade, entry, parameters, arguments, ask) BOUND(result, entry, parameters, arguments, ask)
#define BOUND(result, entry, parameters, arguments, ask) \
    result BrindlekitUnityAdapter::entry parameters {    \
        Ignore arguments;                                \
        return static_cast<result>(ask);                 \
    }
#define ADAPTER(result, name, parameters, arguments, ask) BOUND(result, name, parameters, arguments, ask)
#include "game/services/native/entries.h"

// The C entries.
char* CopyCString(const char* text) {
    if (!text) return nullptr;
    const std::size_t size = std::strlen(text) + 1;
    return static_cast<char*>(std::memcpy(std::malloc(size), text, size));
}

template <class Call>
static auto ToC(const Call& call) {
    if constexpr (std::same_as<decltype(call()), std::string>) return CopyCString(call().c_str());
    else return call();
}

namespace PlugIn {
static BrindlekitUnityAdapter::Text Given(Text text) { return {text}; }
template <Scalar Number>
static Number Given(Number number) {
    return number;
}
template <auto Entry, class... Values>
static auto Call(Values... values) {
    return ToC([&] { return Entry(Given(values)...); });
}
#define ENTRY(result, facade, entry, parameters, arguments, ask) BOUND(result, entry, parameters, arguments, ask)
#define BOUND(result, entry, parameters, arguments, ask) \
    CResult<result>::Type entry parameters { return Call<&BrindlekitUnityAdapter::entry> arguments; }
#include "game/services/native/entries.h"
}

// The way back.
static void Post(const char* message, const std::string& payload) {
    Messages::Post(SdkCallbacks::name, message, payload);
}
using Dictionary = nlohmann::ordered_json;
static std::string Written(const Dictionary& result) { return convertNSDictionaryToJsonString(result).value_or(""); }
static std::string StateOf(const Dictionary& result) { return result.contains("state") ? result["state"].dump() : ""; }

#define POSTS_Nothing(delegate, message) \
    void BrindlekitUnityAdapter::delegate() { Post(message, ""); }
#define POSTS_Words(delegate, message) \
    void BrindlekitUnityAdapter::delegate(const std::string& text) { Post(message, text); }
#define POSTS_Dictionary(delegate, message) \
    void BrindlekitUnityAdapter::delegate(const Json& result) { Post(message, Written(result)); }
#define POSTS_State(delegate, message) \
    void BrindlekitUnityAdapter::delegate(const Json& result) { Post(message, StateOf(result)); }
#define POSTS_NamedDictionary(delegate, message) \
    void BrindlekitUnityAdapter::delegate(const Json& result, const std::string&) { Post(message, Written(result)); }
#define POSTS_Permission(delegate, message)                                                           \
    void BrindlekitUnityAdapter::delegate(const std::string& type, bool granted, bool firstTime) {    \
        Post(message, Written({{"typeName", type}, {"granted", granted}, {"firstTime", firstTime}})); \
    }
#define ANSWER(delegate, brings, message, signal, carries) POSTS_##brings(delegate, #message)
#include "game/services/native/answers.h"

void BrindlekitUnityAdapter::requestSucessedWithMethodName(const std::string& method, const std::string& json) {
    Messages::Post(SdkServicesCallbacks::name, method, json);
}
void BrindlekitUnityAdapter::requestFailWithMethodName(const std::string& method, const std::string& error) {
    Messages::Post(SdkServicesCallbacks::name, method, error);
}
