#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

// Tells the four event services what happens in the game. Parameters come as the text of a JSON object.
class BRINDLEKIT AnalyticsManager {
public:
    static void customEventWithKey(const std::string& key, const std::string& dicJsonStr);  // on all four
    static void umengCustomEventWithKey(const std::string& key, const std::string& dicJsonStr);
    static void firebaseCustomEventWithKey(const std::string& key, const std::string& dicJsonStr);
    static void appsFlyerCustomEventWithKey(const std::string& key, const std::string& dicJsonStr);
    static void facebookCustomEventWithKey(const std::string& key, const std::string& dicJsonStr);
    static void facebookCustomEventWithKey(const std::string& key, double valueToSum, const std::string& dicJsonStr);
    static void customEventWitheventID(const std::string& eventId, const std::string& label);
    static std::string getUmengDeviceIDForIntegration();

    // The game.
    static void startLevel(const std::string& level);
    static void finishLevel(const std::string& level);
    static void failLevel(const std::string& level);
    static void payWithCash(double cash, int source, double coin);
    static void payWithCash(double cash, int source, const std::string& item, int amount, double price);
    static void buyWithItem(const std::string& item, int amount, double price);
    static void useWithItem(const std::string& item, int amount, double price);
    static void bonus(double coin, int source);
    static void bonus(const std::string& item, int amount, double price, int source);
    static void setUserLevelId(int level);
    static void videoFillSuccessfulOrFail(bool isReady);

    // Purchases.
    static void payWithCash(double cash, Flag isTest, const std::string& productID = "1");
    static void paySuccessWithCash(double cash, const std::string& productID, const std::string& type,
                                   const std::string& currency);
    static void paySuccessOnlyFacebookWithCash(double cash, const Text& productID, const Text& type,
                                               const std::string& currency);
    static void adRevenueOnlyAppsFlyerWithValue();

    // Every report has these, too: versions, channel, user, and the event before it.
    static Json addDefuctValue(Json parameters);
};

}
