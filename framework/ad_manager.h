#pragma once

#include "framework/toolkit.h"

namespace Brindlekit {

struct AdValue;
struct LoadedAd;
class AdBannerVC;

// All its texts are the network's reasons or JSON.
class BRINDLEKIT AdManagerDelegate {
public:
    virtual ~AdManagerDelegate() = default;
    virtual void bannerDidLoadAd() {}
    virtual void bannerDidFailToLoadWithMsg(const std::string&) {}
    virtual void bannerDidReceiveTapEvent() {}
    virtual void interstitialDidLoadAd() {}
    virtual void interstitialDidFailToLoadWithMsg(const std::string&) {}
    virtual void interstitialDidReceiveTapEvent() {}  // never called, nor are the taps below
    virtual void interstitialDidAppear() {}
    virtual void interstitialDidDisappear() {}
    virtual void rewardedVideoDidLoadAd() {}
    virtual void rewardedVideoDidFailToLoadWithMsg(const std::string&) {}
    virtual void rewardedVideoDidReceiveTapEvent() {}
    virtual void rewardedVideoDidAppear() {}
    virtual void rewardedVideoDidDisappear() {}
    virtual void rewardedVideoAdShouldReward() {}
    virtual void rewardedVideoAdDidFailToPlayWithMsg(const std::string&) {}
    virtual void appOpenAdDidLoad() {}
    virtual void appOpenAdDidFailToLoadWithMsg(const std::string&) {}
    virtual void appOpenAdDidReceiveTapEvent() {}
    virtual void appOpenAdDidAppear() {}
    virtual void appOpenAdDidDisappear() {}
    virtual void appOpenAdShouldReward() {}
    virtual void appOpenAdDidFailToPlayWithMsg(const std::string&) {}
    virtual void rewardedInterstitialDidLoadAd() {}
    virtual void rewardedInterstitialDidFailToLoadWithMsg(const std::string&) {}
    virtual void rewardedInterstitialDidReceiveTapEvent() {}
    virtual void rewardedInterstitialDidAppear() {}
    virtual void rewardedInterstitialDidDisappear() {}
    virtual void rewardedInterstitialAdShouldReward() {}
    virtual void rewardedInterstitialAdDidFailToPlayWithMsg(const std::string&) {}
    virtual void rewardedVideoStatesWithJsonStr(const std::string&) {}
    virtual void appsFlyerTrackerDataWithJsonStr(const std::string&) {}
    virtual void mopubAdIncomeDataWithJsonStr(const std::string&) {}
    virtual void feedBackSubmitComplectedWithJsonStr(const std::string&) {}
};

struct BRINDLEKIT AdModel {  // when an ad was loaded
    std::string adID = {};
    std::optional<double> adLoadedTime = {};  // seconds since 1970
    std::string adLoadedTimeStr() const;      // "2027-01-01 08:30:00"
};

struct AdCofigModel {  // what the servers check when the game starts
    std::string fb_id = {}, admob_id = {}, ad_ids = {}, umeng_id = {};
};

using Controller = std::shared_ptr<ViewController>;

// Loads ads of five kinds before they are needed, and shows them. Each kind has a list of unit ids, which take turns.
class BRINDLEKIT AdManager {
public:
    static AdManager& sharedManager();
    AdManager();
    ~AdManager();

    void initAdWithAdUnitsJson(const std::string& adUnits, const Text& appAppleId, const Text& umengId,
                               const std::string& appsFlyerKey, const std::string& channel,
                               const std::string& pangleAppID);
    void openAutoLoadAd();  // now, and every `repeatTime` seconds
    void setIsDebug(bool on);

    void loadAndShowBannerAdWithFrame(const Rectangle& frame);
    void hiddenBannerAd();

    void loadInterstitialAd();
    void showInterstitialAdWithViewController(const Controller& controller);

    void loadRewardedVideoAd();
    bool hasRewardedVideo();  // and tells the delegate of each
    bool hasRewardedVideoWithAdID(const std::string& unitId) const;
    std::string mopub_idsStatesArr() const;                                    // {"unit": true}
    void showRewardedVideoAdWithViewController(const Controller& controller);  // none: the one of the game
    void showRewardedVideoAdWithViewController(const Controller& controller, const std::string& videoID);

    void loadRewardedInterstitialAd();
    void showRewardedInterstitialAdWithViewController(const Controller& controller);

    void loadAppOpenAd();
    void showAppOpenAdWithViewController(const Controller& controller);

    enum class Timeout { Interstitial = 1, RewardedVideo };
    void addTimeoutByType(Timeout type);  // tells when there is no ad after `timeOut` seconds

    // The publisher's services.
    void initServicesGameID(const std::string& gameID, const std::string& gameSecret, Flag isDebug);
    void initServicesGameID(const std::string& gameID, const std::string& gameSecret, const std::string& baseUrl);
    void feedbackSubmitWithMsg(const std::string& message, const std::string& contact, const std::string& documentInfo);

    // What the program was called with.
    void openURL(const std::string& address);
    void continueUserActivity(const std::string& address);
    void fbAdvertiserTrackingEnabled() const;  // logs it

    std::weak_ptr<AdManagerDelegate> delegate;
    std::int64_t timeOut = 0, repeatTime = 0;  // seconds; 0: 30 and 120
    bool offAutoRequest = true;                // it loads by itself
    bool isDebug = false;                      // see setIsDebug
    bool isCanGetIDFA = false;                 // has the player allowed it?
    std::vector<std::string> bannerUnitIdsArr, interstitialUnitIdsArr, rewardedVideoUnitIdsArr,
        rewardedInterstitialUnitIdsArr, appOpenUnitIdsArr;

private:
    struct Kind;  // what differs between those that fill the screen
    struct Rotation {
        std::string id = {};
        int index = 0;
    };
    using Ad = std::shared_ptr<LoadedAd>;

    // Start and services.
    void initAdWithCountries();
    void fireBaseFetchAndActivate();
    void CheckParameters();
    void HearServices();
    void FeedbackAnswered(int code, const Text& json, const std::optional<Error>& error);
    void Hear(Moment moment);
    void dwAppBecomeActive();
    void dwAppWillTerminate();
    void dealwithCrashMessage(const Json& mistake);

    // Loading.
    std::string Next(const std::vector<std::string>& ids, Rotation& rotation);
    std::string Next(const Kind& kind);
    void checkAllVideoAdState();
    void mpb_autoLoadAds();
    void LoadNext(const Kind& kind);
    void Load(const Kind& kind, const std::string& unitId);
    void Loaded(const Kind& kind, const std::string& unitId, const Ad& ad, const std::string& reason);
    void BannerEvent(int event, const std::string& text);

    // Showing.
    void Show(const Kind& kind, const Controller& controller);
    void Present(const Kind& kind, const Ad& ad, const Controller& controller);
    void Appeared(const Kind& kind, const Ad& ad);
    void Earned(const Kind& kind, const Ad& ad);
    void Closed(const Kind& kind, const Ad& ad);
    void ImpressionRecorded(const Kind& kind, const Ad& ad);

    // Revenue, and where the game was found.
    void uploadPoint(const AdValue& value, int adType, const std::string& unitId, const std::string& network);
    void ConversionData(const Json& data);

    Rotation bannerTurn, interstitialTurn, videoTurn, videoInterstitialTurn, appOpenTurn;
    Ad interstitial, rewardedAd, rewardedInterstitialAd, appOpenAd;
    std::shared_ptr<AdBannerVC> adBannerVC;
    AdCofigModel adConfigM;
    std::int64_t maxValidateTime = 0;   // minutes
    std::optional<Date> beginLoadDate;  // when the timer was started
    int repeatTimer = 0;
    bool isShowingAD = false;
    bool hearsMoments = true;
};

}
