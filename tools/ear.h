#pragma once

#include "framework/ad_manager.h"
#include "framework/game_center_manager.h"
#include "framework/kr_apis_manager.h"
#include "framework/login_manager.h"
#include "framework/unitls_manager.h"

// Listens to every manager, and writes down what it hears: "interstitialDidFailToLoadWithMsg there is no ad".
class Ear : public Brindlekit::AdManagerDelegate,
            public Brindlekit::KRApisManagerDelegate,
            public Brindlekit::GameCenterManagerDelegate,
            public Brindlekit::LoginManagerDelegate,
            public Brindlekit::UnitlsManagerDelegate {
public:
    using Json = Brindlekit::Json;
    explicit Ear(std::function<void(const std::string& line)> write) : write(std::move(write)) {}

    static std::shared_ptr<Ear> Listen(std::function<void(const std::string& line)> write) {
        const auto ear = std::make_shared<Ear>(std::move(write));
        Brindlekit::AdManager::sharedManager().delegate = ear;
        Brindlekit::KRApisManager::sharedManager().delegate = ear;
        Brindlekit::GameCenterManager::shareM().delegate = ear;
        Brindlekit::LoginManager::shareM().delegate = ear;
        Brindlekit::UnitlsManager::shareM().delegate = ear;
        return ear;
    }

#define HEARS(name) \
    void name() override { write(#name); }
#define HEARS_TEXT(name) \
    void name(const std::string& text) override { write(#name " " + text); }
#define HEARS_JSON(name) \
    void name(const Json& result) override { write(#name " " + result.dump()); }
    HEARS(bannerDidLoadAd)
    HEARS_TEXT(bannerDidFailToLoadWithMsg)
    HEARS(bannerDidReceiveTapEvent)
    HEARS(interstitialDidLoadAd)
    HEARS_TEXT(interstitialDidFailToLoadWithMsg)
    HEARS(interstitialDidAppear)
    HEARS(interstitialDidDisappear)
    HEARS(rewardedVideoDidLoadAd)
    HEARS_TEXT(rewardedVideoDidFailToLoadWithMsg)
    HEARS(rewardedVideoDidAppear)
    HEARS(rewardedVideoDidDisappear)
    HEARS(rewardedVideoAdShouldReward)
    HEARS_TEXT(rewardedVideoAdDidFailToPlayWithMsg)
    HEARS(appOpenAdDidLoad)
    HEARS_TEXT(appOpenAdDidFailToLoadWithMsg)
    HEARS(appOpenAdDidAppear)
    HEARS(appOpenAdDidDisappear)
    HEARS_TEXT(appOpenAdDidFailToPlayWithMsg)
    HEARS(rewardedInterstitialDidLoadAd)
    HEARS_TEXT(rewardedInterstitialDidFailToLoadWithMsg)
    HEARS(rewardedInterstitialDidAppear)
    HEARS(rewardedInterstitialDidDisappear)
    HEARS(rewardedInterstitialAdShouldReward)
    HEARS_TEXT(rewardedInterstitialAdDidFailToPlayWithMsg)
    HEARS_TEXT(rewardedVideoStatesWithJsonStr)
    HEARS_TEXT(appsFlyerTrackerDataWithJsonStr)
    HEARS_TEXT(mopubAdIncomeDataWithJsonStr)
    HEARS_TEXT(feedBackSubmitComplectedWithJsonStr)
    HEARS(webviewDidOpen)
    HEARS(webviewDidClose)
    HEARS_JSON(loginGameCenterDidCompleteWithDic)
    HEARS_JSON(uploadHighScoreDidCompleteWithDic)
    HEARS_JSON(downLoadHighScoreDidCompleteWithDic)
    HEARS(systomGameCenterDidClose)
    HEARS_JSON(upLoadArchiveDidCompleteWithDic)
    HEARS_JSON(downLoadArchiveDidCompleteWithDic)
    HEARS_JSON(deleteArchiveDidCompleteWithDic)
    HEARS_JSON(resolveConflictingOfArchiveDidCompleteWithDic)
    HEARS_JSON(loginUseAppleSignDidCompleteWithDic)
    HEARS_JSON(loginUseFacebookDidCompleteWithDic)
    HEARS_JSON(facebookShareComplete)
    HEARS_JSON(facebookShareUploadComplete)
    HEARS_JSON(facebookPlayerFinderComplete)
    HEARS_JSON(showViewComplete)
#undef HEARS
#undef HEARS_TEXT
#undef HEARS_JSON

    void downLoadOneArchiveDidCompleteWithDic(const Json& result, const std::string& name) override {
        write("downLoadOneArchiveDidCompleteWithDic " + name + " " + result.dump());
    }
    void requestSucessedWithMethodName(const std::string& method, const std::string& json) override {
        write(method + " " + Json::parse(json, nullptr, false).dump());
    }
    void requestFailWithMethodName(const std::string& method, const std::string& error) override {
        write(method + " failed " + Json::parse(error, nullptr, false).dump());
    }

private:
    const std::function<void(const std::string&)> write;
};
