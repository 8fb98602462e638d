#include "framework/analytics_manager.h"
#include "framework/core/kit.h"
#include "framework/kr_apis_manager.h"
#include "framework/platform/attribution.h"
#include "framework/platform/event_services.h"
#include "framework/toolkit.h"
#include "framework/web/wire.h"

namespace Brindlekit {

using Service = EventServices::Service;

static void Send(Service service, const std::string& event, const Json& parameters) {
    Shared<EventServices>().Send(service, event, AnalyticsManager::addDefuctValue(parameters));
    if (service == Service::Umeng) TheKit().defaults.Set("previous_eventid", event);
}

static void SendToAll(const std::string& event, const Json& parameters) {
    for (const Service each : {Service::Umeng, Service::Firebase, Service::AppsFlyer, Service::Facebook})
        Send(each, event, parameters);
}

static Json Parameters(const std::string& text) {
    const Json parameters = text.empty() ? Json() : convertJsonStringToNSDictionary(text).value_or(Json());
    return parameters.is_object() ? parameters : Json::object();
}

static void LogCall(const char* name) { LogDebug(std::string("Korvane- Sdk__") + name); }

Json AnalyticsManager::addDefuctValue(Json parameters) {
    const UserDefaults& defaults = TheKit().defaults;
    const Text user = defaults.GetText("UserID");
    parameters.update({{"previous_eventid", defaults.GetText("previous_eventid").value_or("")},
                       {"channel", defaults.GetText("channel").value_or("")},
                       {"platform", "iOS"},
                       {"sorrelMobSDKVersion", sdkVersion},
                       {"versionName", TheKit().options.version},
                       {"versionCode", TheKit().options.build},
                       {"advertPlatform", "admob"},
                       {"clientuserid", isEffective(user) ? *user : Shared<Attribution>().DeviceId()}});
    return parameters;
}

void AnalyticsManager::customEventWithKey(const std::string& key, const std::string& text) {
    SendToAll(key, Parameters(text));
}
void AnalyticsManager::umengCustomEventWithKey(const std::string& key, const std::string& text) {
    Send(Service::Umeng, key, Parameters(text));
    LogCall("umengCustomEvent");
}
void AnalyticsManager::firebaseCustomEventWithKey(const std::string& key, const std::string& text) {
    Send(Service::Firebase, key, Parameters(text));
    LogCall("firebaseCustomEvent");
}
void AnalyticsManager::appsFlyerCustomEventWithKey(const std::string& key, const std::string& text) {
    Send(Service::AppsFlyer, key, Parameters(text));
    LogCall("appsflyersCustomEvent");
}
void AnalyticsManager::facebookCustomEventWithKey(const std::string& key, const std::string& text) {
    Send(Service::Facebook, key, Parameters(text));
    LogCall("facebookCustomEvent");
}
void AnalyticsManager::facebookCustomEventWithKey(const std::string& key, double valueToSum, const std::string& text) {
    Shared<EventServices>().Send(Service::Facebook, key, addDefuctValue(Parameters(text)), valueToSum);
    LogCall("facebookCustomEventSum");
}
void AnalyticsManager::customEventWitheventID(const std::string& eventId, const std::string& label) {
    Shared<EventServices>().Send(Service::Umeng, eventId, {{"label", label}});
}
std::string AnalyticsManager::getUmengDeviceIDForIntegration() { return Shared<EventServices>().IntegrationId(); }

// The game. Its fields come in one order, whatever the event.
void AnalyticsManager::startLevel(const std::string& level) {
    SendToAll("um_plus_game_startlevel", {{"game_level", level}});
    LogCall("startLevel");
}
void AnalyticsManager::finishLevel(const std::string& level) {
    SendToAll("um_plus_game_finishlevel", {{"game_level", level}});
    LogCall("finishLevel");
}
void AnalyticsManager::failLevel(const std::string& level) {
    SendToAll("um_plus_game_faillevel", {{"game_level", level}});
    LogCall("failLevel");
}
void AnalyticsManager::payWithCash(double cash, int source, double coin) {
    SendToAll("um_plus_game_pay", {{"game_cash", cash}, {"game_source", source}, {"game_coin", coin}});
    LogCall("payWithCash: source: coin:");
}
void AnalyticsManager::payWithCash(double cash, int source, const std::string& item, int amount, double price) {
    SendToAll("um_plus_game_pay", {{"game_cash", cash},
                                   {"game_source", source},
                                   {"game_item", item},
                                   {"game_amount", amount},
                                   {"game_price", price}});
    LogCall("payWithCash: source: item: amount: price:");
}
void AnalyticsManager::buyWithItem(const std::string& item, int amount, double price) {
    SendToAll("um_plus_game_pay", {{"game_item", item}, {"game_amount", amount}, {"game_price", price}});
    LogCall("buyWithItem");
}
void AnalyticsManager::useWithItem(const std::string& item, int amount, double price) {
    SendToAll("um_plus_game_use", {{"game_item", item}, {"game_amount", amount}, {"game_price", price}});
    LogCall("useWithItem: amount: price:");
}
void AnalyticsManager::bonus(double coin, int source) {
    SendToAll("um_plus_game_bonus", {{"game_source", source}, {"game_coin", coin}});
    LogCall("bonus: source:");
}
void AnalyticsManager::bonus(const std::string& item, int amount, double price, int source) {
    SendToAll("um_plus_game_bonus",
              {{"game_source", source}, {"game_item", item}, {"game_amount", amount}, {"game_price", price}});
    LogCall("bonus: amount: price: source:");
}

void AnalyticsManager::setUserLevelId(int level) {
    const Json parameters = {{"game_level", std::to_string(level)}};
    Send(Service::Umeng, "user_level_up", parameters);
    for (const Service each : {Service::Firebase, Service::AppsFlyer, Service::Facebook})
        Send(each, "level_up", parameters);
    LogCall("setUserLevelId");
}

void AnalyticsManager::videoFillSuccessfulOrFail(bool isReady) {
    SendToAll("IsVideoReadyInvoke", {{"AdType", "MoPub"}});
    SendToAll(isReady ? "IsVideoReady" : "NotVideoReady", {{"AdType", "MoPub"}});
    LogCall("videoFillSuccessfulOrFail");
}

// Purchases.
static const std::string purchase = "内购商品";

static void Report(const Text& productID, double cash, const std::string& currency) {
    KRApisManager::sharedManager().dataReportWithEventName("payed", productID.value_or(""), "内购",
                                                           {{"money", cash}, {"currency", currency}});
}

static void TellFacebook(double cash, const std::string& productID, const std::string& type,
                         const std::string& currency) {
    Shared<EventServices>().Purchase(
        cash, currency,
        AnalyticsManager::addDefuctValue(
            {{"fb_content_id", productID}, {"fb_content_type", type}, {"fb_currency", currency}}));
}

static void TellAppsFlyer(double cash, const std::string& productID, const std::string& type,
                          const std::string& currency) {
    const Json parameters = AnalyticsManager::addDefuctValue(
        {{"af_content_id", productID}, {"af_content_type", type}, {"af_revenue", cash}, {"af_currency", currency}});
    for (const Service each : {Service::Umeng, Service::AppsFlyer})
        Shared<EventServices>().Send(each, "af_purchase", parameters);
}

static void NotePurchase() { TheKit().defaults.Set("previous_eventid", "af_purchase"); }

void AnalyticsManager::payWithCash(double cash, Flag isTest, const std::string& productID) {
    if (isTest) {
        Log("Korvane- Sdk__payWithCash: isTest: 是测试内购，不上报");
        return;
    }
    TellAppsFlyer(cash, productID, purchase, "USD");
    TellFacebook(cash, productID, purchase, "USD");
    for (const char* event : {"purchase", "ecommerce_purchase"})
        Send(Service::Firebase, event,
             {{"content", "1"}, {"content_type", purchase}, {"value", cash}, {"currency", "USD"}});
    Report(productID, cash, "USD");
    NotePurchase();
    LogCall("payWithCash: ");
}

void AnalyticsManager::paySuccessWithCash(double cash, const std::string& productID, const std::string& type,
                                          const std::string& currency) {
    TellAppsFlyer(cash, productID, type, currency);
    Send(Service::Firebase, "af_purchase",
         {{"af_content_id", productID}, {"af_content_type", type}, {"af_revenue", cash}, {"af_currency", currency}});
    TellFacebook(cash, productID, type, currency);
    Report(productID, cash, currency);
    NotePurchase();
    LogCall("paySuccessWithCash: productID: type: currency:");
}

void AnalyticsManager::paySuccessOnlyFacebookWithCash(double cash, const Text& productID, const Text& type,
                                                      const std::string& currency) {
    const std::string id = productID.value_or(""), content = type.value_or(purchase);
    TellFacebook(cash, id, content, currency);
    NotePurchase();
    Send(Service::Firebase, "purchase",
         {{"content", id}, {"content_type", content}, {"value", cash}, {"currency", currency}});
    Report(id, cash, currency);
    LogCall("paySuccessWithCash: productID: type: currency:");
}

void AnalyticsManager::adRevenueOnlyAppsFlyerWithValue() {
    Send(Service::AppsFlyer, "af_ad_view", {{"af_content_type", purchase}, {"af_currency", "USD"}});
}

}
