// Every answer of the publisher's services, once: what the library tells its delegate, and what the game hears of it.
// A file that includes this one first defines what a line becomes: a method of the adapter, which posts the message; one
// of the receiver, by which Messages finds it; its signal; or a label for developers.
//
//     delegate's method, what it brings, message, signal, what the signal carries
#ifndef ANSWER
#define ANSWER(...)
#endif
// Other names for some of them, which ignore what comes along. No service of this platform calls them.
#ifndef TWIN
#define TWIN(...)
#endif
// Answers of the publisher's web API, to the other receiver: each carries its answer as JSON.
#ifndef REPLY
#define REPLY(...)
#endif
#ifndef SAME_REPLY  // by the signal of another one
#define SAME_REPLY(...)
#endif

ANSWER(rewardedVideoStatesWithJsonStr, Words, hasRewardedVideo, OnRewardedVideoStates, States)
ANSWER(bannerDidLoadAd, Nothing, bannerDidLoadAd, OnBannerDidLoadAd, TextAndAmount)
ANSWER(bannerDidFailToLoadWithMsg, Words, bannerDidFailToLoadWithMsg, OnBannerDidFailToLoad, TwoTexts)
ANSWER(bannerDidReceiveTapEvent, Nothing, bannerDidReceiveTapEvent, OnBannerDidReceiveTapEvent, OneText)
ANSWER(interstitialDidLoadAd, Nothing, interstitialDidLoadAd, OnInterstitialDidLoadAd, OneText)
ANSWER(interstitialDidFailToLoadWithMsg, Words, interstitialDidFailToLoadWithMsg, OnInterstitialDidFailToLoad, TwoTexts)
ANSWER(interstitialDidDisappear, Nothing, interstitialDidDisappear, OnInterstitialDidDisappear, OneText)
ANSWER(interstitialDidAppear, Nothing, interstitialDidAppear, OnInterstitialDidAppear, OneText)
ANSWER(interstitialDidReceiveTapEvent, Nothing, interstitialDidReceiveTapEvent, OnInterstitialDidReceiveTapEvent,
       OneText)
ANSWER(rewardedVideoDidLoadAd, Nothing, rewardedVideoDidLoadAd, OnRewardedVideoDidLoadAd, OneText)
ANSWER(rewardedVideoDidFailToLoadWithMsg, Words, rewardedVideoDidFailToLoadWithMsg, OnRewardedVideoDidFailToLoad,
       TwoTexts)
ANSWER(rewardedVideoDidAppear, Nothing, rewardedVideoDidAppear, OnRewardedVideoDidAppear, OneText)
ANSWER(rewardedVideoDidReceiveTapEvent, Nothing, rewardedVideoDidReceiveTapEvent, OnRewardedVideoDidReceiveTapEvent,
       OneText)
ANSWER(rewardedVideoAdDidFailToPlayWithMsg, Words, rewardedVideoAdDidFailToPlayWithMsg, OnRewardedVideoAdDidFailToPlay,
       TwoTexts)
ANSWER(rewardedVideoAdShouldReward, Nothing, rewardedVideoAdShouldReward, OnRewardedVideoAdShouldReward, Prize)
ANSWER(rewardedVideoDidDisappear, Nothing, rewardedVideoDidDisappear, OnRewardedVideoDidDisappear, OneText)
ANSWER(rewardedInterstitialDidLoadAd, Nothing, rewardedInterstitialDidLoadAd, OnRewardedInterstitialDidLoadAd, OneText)
ANSWER(rewardedInterstitialDidDisappear, Nothing, rewardedInterstitialDidDisappear, OnRewardedInterstitialDidDisappear,
       OneText)
ANSWER(rewardedInterstitialDidFailToLoadWithMsg, Words, rewardedInterstitialDidFailToLoadWithMsg,
       OnRewardedInterstitialDidFailToLoad, TwoTexts)
ANSWER(rewardedInterstitialDidReceiveTapEvent, Nothing, rewardedInterstitialDidReceiveTapEvent,
       OnRewardedInterstitialDidReceiveTapEvent, OneText)
ANSWER(rewardedInterstitialAdDidFailToPlayWithMsg, Words, rewardedInterstitialAdDidFailToPlayWithMsg,
       OnRewardedInterstitialAdDidFailToPlay, TwoTexts)
ANSWER(rewardedInterstitialAdShouldReward, Nothing, rewardedInterstitialAdShouldReward,
       OnRewardedInterstitialAdShouldReward, Prize)
ANSWER(rewardedInterstitialDidAppear, Nothing, rewardedInterstitialDidAppear, OnRewardedInterstitialDidAppear, OneText)
ANSWER(appOpenAdDidLoad, Nothing, appOpenAdDidLoad, OnAppOpenAdDidLoad, OneText)
ANSWER(appOpenAdDidFailToLoadWithMsg, Words, appOpenAdDidFailToLoad, OnAppOpenAdDidFailToLoad, TwoTexts)
ANSWER(appOpenAdDidReceiveTapEvent, Nothing, appOpenAdDidReceiveTapEvent, OnAppOpenAdDidReceiveTapEvent, OneText)
ANSWER(appOpenAdDidAppear, Nothing, appOpenAdDidAppear, OnAppOpenAdDidAppear, OneText)
ANSWER(appOpenAdDidDisappear, Nothing, appOpenAdDidDisappear, OnAppOpenAdExtraA, OneText)
ANSWER(appOpenAdShouldReward, Nothing, appOpenAdShouldReward, OnRewardedVideoExtraA, OneText)
ANSWER(appOpenAdDidFailToPlayWithMsg, Words, appOpenAdDidFailToPlay, OnAppOpenAdExtraB, OneText)
ANSWER(appsFlyerTrackerDataWithJsonStr, Words, ConversionData, OnConversionData, OneText)
ANSWER(mopubAdIncomeDataWithJsonStr, Words, ImpressionData, OnImpressionData, OneText)
ANSWER(feedBackSubmitComplectedWithJsonStr, Words, feedBackSubmitComplected, OnFeedBackSubmitComplected, OneText)
ANSWER(loginUseAppleSignDidCompleteWithDic, Dictionary, loginDidComplete, OnLoginDidComplete, OneText)
ANSWER(loginUseFacebookDidCompleteWithDic, Dictionary, loginUseFacebookDidComplete, OnLoginUseFacebookDidComplete,
       OneText)
ANSWER(facebookShareComplete, State, facebookShareComplete, OnFacebookShareComplete, OneText)
ANSWER(facebookShareUploadComplete, State, facebookUploadComplete, OnFacebookUploadComplete, OneText)
ANSWER(facebookPlayerFinderComplete, State, facebookFriendFinderResult, OnFacebookFriendFinderResult, OneText)
ANSWER(webviewDidOpen, Nothing, webviewDidOpen, OnWebviewDidOpen, OneText)
ANSWER(webviewDidClose, Nothing, webviewDidClose, OnWebviewDidClose, OneText)
ANSWER(loginGameCenterDidCompleteWithDic, Dictionary, loginGame, OnLoginGame, OneText)
ANSWER(upLoadArchiveDidCompleteWithDic, Dictionary, saveGame, OnSaveGame, OneText)
ANSWER(downLoadOneArchiveDidCompleteWithDic, NamedDictionary, loadGame, OnLoadGame, OneText)
ANSWER(downLoadArchiveDidCompleteWithDic, Dictionary, loadAllGame, OnLoadAllGame, OneText)
ANSWER(deleteArchiveDidCompleteWithDic, Dictionary, deleteGame, OnDeleteGame, OneText)
ANSWER(resolveConflictingOfArchiveDidCompleteWithDic, Dictionary, resolveConflictGame, OnResolveConflictGame, OneText)
ANSWER(uploadHighScoreDidCompleteWithDic, Dictionary, uploadHighScore, OnUploadHighScore, OneText)
ANSWER(downLoadHighScoreDidCompleteWithDic, Dictionary, downLoadHighScore, OnDownLoadHighScore, OneText)
ANSWER(systomGameCenterDidClose, Nothing, systomLeaderboardVcDidClose, OnSystomLeaderboardVcDidClose, OneText)
ANSWER(authComplateWithTypeName, Permission, authComplate, OnAuthComplate, OneText)

TWIN(OnBannerLoaded, OnBannerDidLoadAd, TextAndAmount)
TWIN(OnBannerLoadFailed, OnBannerDidFailToLoad, TwoTexts)
TWIN(OnBannerClicked, OnBannerDidReceiveTapEvent, OneText)
TWIN(OnInterstitialLoaded, OnInterstitialDidLoadAd, OneText)
TWIN(OnInterstitialLoadFailed, OnInterstitialDidFailToLoad, TwoTexts)
TWIN(OnInterstitialShown, OnInterstitialDidAppear, OneText)
TWIN(OnInterstitialClicked, OnInterstitialDidReceiveTapEvent, OneText)
TWIN(OnInterstitialClosed, OnInterstitialDidDisappear, OneText)
TWIN(OnVideoLoaded, OnRewardedVideoDidLoadAd, OneText)
TWIN(OnVideoLoadFailed, OnRewardedVideoDidFailToLoad, TwoTexts)
TWIN(OnVideoClicked, OnRewardedVideoDidReceiveTapEvent, OneText)
TWIN(OnVideoClosed, OnRewardedVideoDidDisappear, OneText)
TWIN(OnVideoRewarded, OnRewardedVideoAdShouldReward, Prize)
TWIN(OnVideoShown, OnRewardedVideoDidAppear, OneText)

REPLY(CheckParameter, OnCheckParameter)
REPLY(GetActivitiesWithChannel, OnGetActivitiesWithChannel)
REPLY(GameAnoncementsWithChannel, OnGameAnoncementsWithChannel)
REPLY(ConfigSync, OnConfigSync)
REPLY(Serverinfo, OnServerinfo)
REPLY(FeedbackSubmit, OnFeedbackSubmit)
SAME_REPLY(AddExtraData, OnFeedbackSubmit)
REPLY(LoginStatus, OnLoginStatus)
REPLY(UserLogin, OnUserLogin)
REPLY(UserSync, OnUserSync)
REPLY(UserHeartbeat, OnUserHeartbeat)
REPLY(UserLeaderboard, OnUserLeaderboard)
REPLY(UserUploadScore, OnUserUploadScore)
REPLY(UserGetUserRank, OnUserGetUserRank)
REPLY(LoginQueryUserState, OnLoginQueryUserState)
REPLY(GamekeyinfoUpload, OnGamekeyinfoUpload)
REPLY(GetGoodsList, OnGetGoodsList)
REPLY(DataReport, OnDataReport)

#undef REPLY
#undef SAME_REPLY
#undef ANSWER
#undef TWIN
