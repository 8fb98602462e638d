#include "framework/local_data_m.h"
#include "tests/framework/library.h"

static constexpr auto units =
    R"({"bannerIds": ["flag"], "interstIds": ["A", "B", "C"], "videoIds": ["film", "broken"], "openIds": ["dawn"],
        "rewardedInterstitiaIds": ["mixed"]})";

static AdManager& StartAds() {
    AdManager& ads = AdManager::sharedManager();
    ads.initAdWithAdUnitsJson(units, {}, {}, "", "", "");
    return ads;
}

// What the game hears of one ad, without what else comes by.
static std::string Only(const std::string& about, const std::string& heard) {
    std::istringstream lines(heard);
    std::string found;
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with(about)) found += line.substr(about.size()) + '\n';
    return found;
}

TEST(Ads, APrizeComesToWhoWatchesToTheEnd) {
    Library library;
    AdManager& ads = StartAds();
    EXPECT_FALSE(ads.hasRewardedVideo());
    library.Run(1);
    EXPECT_TRUE(ads.hasRewardedVideo());
    EXPECT_EQ(ads.mopub_idsStatesArr(), R"({"film":true,"broken":false})");
    library.Heard();

    ads.showRewardedVideoAdWithViewController(nullptr);
    EXPECT_EQ(Only("rewardedVideo", library.Heard()), "DidAppear\nAdShouldReward\nDidDisappear\n");
    EXPECT_FALSE(ads.hasRewardedVideo());
    library.Run(1);  // the next one loads by itself
    EXPECT_TRUE(ads.hasRewardedVideo());

    library.Heard();
    library.watchesToTheEnd = false;
    ads.showRewardedVideoAdWithViewController(nullptr);
    EXPECT_EQ(Only("rewardedVideo", library.Heard()), "DidAppear\nDidDisappear\n");
    library.TakeLog();
}

TEST(Ads, NobodyWaitsForAnAdThatDoesNotCome) {
    Library library;
    AdManager& ads = StartAds();
    const std::string later = " 视频加载未成功，请稍后重试！\n";
    ads.showRewardedVideoAdWithViewController(nullptr);
    ads.showInterstitialAdWithViewController(nullptr);
    ads.showRewardedInterstitialAdWithViewController(nullptr);
    ads.showAppOpenAdWithViewController(nullptr);
    EXPECT_EQ(library.Heard(), "rewardedVideoAdDidFailToPlayWithMsg" + later + "interstitialDidFailToLoadWithMsg" +
                                   later + "rewardedInterstitialAdDidFailToPlayWithMsg" + later +
                                   "appOpenAdDidFailToPlayWithMsg" + later);
    library.Run(1);
    library.Heard();
    library.adsFail = true;
    ads.showRewardedVideoAdWithViewController(nullptr);
    ads.showInterstitialAdWithViewController(nullptr);
    EXPECT_EQ(library.Heard(), "rewardedVideoAdDidFailToPlayWithMsg no\ninterstitialDidFailToLoadWithMsg no\n");
    library.TakeLog();
}

TEST(Ads, OneThatAppearedIsUsedHoweverItEnded) {
    Library library;
    AdManager& ads = StartAds();
    library.Run(1);
    library.adsFail = true;
    ads.showRewardedVideoAdWithViewController(nullptr);
    EXPECT_TRUE(ads.hasRewardedVideo()) << "nobody has seen it";
    struct Breaking : ViewController {
        void PresentAd(const FullScreenAd& ad) override { ad.appeared(), throw std::runtime_error("it broke"); }
    };
    library.Heard();
    ads.showRewardedVideoAdWithViewController(std::make_shared<Breaking>());
    EXPECT_EQ(Only("rewardedVideo", library.Heard()),
              "DidAppear\nAdDidFailToPlayWithMsg there is nobody who shows it\n");
    EXPECT_FALSE(ads.hasRewardedVideo());
    library.TakeLog();
}

TEST(Ads, UnitsTakeTurnsAndLoadByThemselves) {
    Library library;
    AdManager& ads = StartAds();
    ads.repeatTime = 45;
    ads.openAutoLoadAd();
    library.Run(1);
    library.seen.clear();
    for (int i = 0; i < 4; ++i) {
        ads.showInterstitialAdWithViewController(nullptr);
        library.Run(1);
    }
    EXPECT_EQ(library.seen, (std::vector<std::string>{"A", "B", "C", "A"}));

    ads.offAutoRequest = false;  // only the timer loads now
    ads.showInterstitialAdWithViewController(nullptr);
    library.Run(1);
    library.Heard();
    library.Run(46);
    EXPECT_NE(Only("interstitial", library.Heard()), "");
    ads.initAdWithAdUnitsJson(R"({"videoIds": "no list", "interstIds": []})", {}, {}, "", "", "");
    EXPECT_EQ(ads.rewardedVideoUnitIdsArr.size() + ads.interstitialUnitIdsArr.size(), 5u);
    ads.initAdWithAdUnitsJson("", {}, {}, "", "", "");  // then those from afar
    library.Run(0.1);
    EXPECT_EQ(ads.rewardedVideoUnitIdsArr, std::vector<std::string>{"remote"});
    library.TakeLog();
}

TEST(Ads, RevenueAddsUpAcrossStarts) {
    Library library;
    StartAds();
    library.Run(1);
    const auto show = [&] {
        AdManager::sharedManager().showRewardedVideoAdWithViewController(nullptr);
        library.Run(2);
        return LocalDataM::sharedM().totalAdsRevenue();
    };
    EXPECT_EQ(show(), 0.003);
    EXPECT_EQ(show(), 0.006);
    library.Restart();
    StartAds();
    library.Run(1);
    EXPECT_EQ(show(), 0.009);
    EXPECT_EQ(show(), 0);  // above a hundredth it is told, and begins again
    library.TakeLog();
}
