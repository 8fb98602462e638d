// Every operation of the publisher's services, once: its name in the game, its C entry, and what the library is asked.
// A file that includes this one first defines what a line becomes: a function of SdkBridge or another back-end, a C entry,
// or the call behind it. Text is a different type in each of them.
//
//    result, facade, C entry, parameters, arguments, what the library is asked
#ifndef ENTRY
#define ENTRY(...)
#endif
// Calls of the publisher's web API, which the game can also ask by itself: entries like any other, unless told otherwise.
#ifndef API_ENTRY
#define API_ENTRY(...) ENTRY(__VA_ARGS__)
#endif
// C entries that nobody calls in the game, so they have no name there.
#ifndef BOUND
#define BOUND(...)
#endif
// Operations of the adapter that have neither a name in the game nor a C entry.
#ifndef ADAPTER
#define ADAPTER(...)
#endif

// Ads.
BOUND(void, _SetRepeatTimeWithTime, (int seconds), (seconds), Ads().repeatTime = seconds)
BOUND(void, _InitUnityAdSdkWithAdUnitsJson,
      (Text units, Text appAppleId, Text umengId, Text appsFlyerKey, Text channel, Text pangleAppId),
      (units, appAppleId, umengId, appsFlyerKey, channel, pangleAppId),
      StartAds(units, appAppleId.OrNone(), umengId.OrNone(), appsFlyerKey, channel, pangleAppId))
ENTRY(void, IsDebug, _IsDebug, (bool on), (on), Ads().setIsDebug(on))
ENTRY(void, OpenAutoLoadAd, _OpenAutoLoadAd, (), (), Ads().openAutoLoadAd())
BOUND(void, _LoadAndShowBannerAdWithAdPostion, (Text position, int height), (position, height),
      ShowBanner(position, height))
ENTRY(void, HideBannerAd, _HideBannerAd, (), (), Ads().hiddenBannerAd())
ENTRY(void, LoadInterstitialAd, _LoadInterstitialAd, (), (), Ads().loadInterstitialAd())
ENTRY(void, ShowInterstitialAd, _ShowInterstitialAd, (), (), Ads().showInterstitialAdWithViewController({}))
ENTRY(void, LoadRewardedVideoAd, _LoadRewardedVideoAd, (), (), Ads().loadRewardedVideoAd())
ENTRY(void, ShowRewardedVideoAd, _ShowRewardedVideoAd, (), (), Ads().showRewardedVideoAdWithViewController({}))
ENTRY(void, ShowRewardedVideoAdWithID, _ShowRewardedVideoAdWithID, (Text adId), (adId),
      Ads().showRewardedVideoAdWithViewController({}))  // whichever is ready
ENTRY(bool, HasRewardedVideo, _HasRewardedVideo, (), (), Ads().hasRewardedVideo())
ENTRY(bool, HasRewardedVideoWithID, _HasRewardedVideoWithID, (Text adId), (adId), Ads().hasRewardedVideoWithAdID(adId))
ENTRY(void, LoadRewardedInterstitialAd, _LoadRewardedInterstitialAd, (), (), Ads().loadRewardedInterstitialAd())
ENTRY(void, ShowRewardedInterstitialAd, _ShowRewardedInterstitialAd, (), (),
      Ads().showRewardedInterstitialAdWithViewController({}))
ENTRY(void, LoadAppOpenAd, _LoadAppOpenAd, (), (), Ads().loadAppOpenAd())
ENTRY(void, ShowAppOpenAd, _ShowAppOpenAd, (), (), Ads().showAppOpenAdWithViewController({}))
ADAPTER(std::string, getAllRewardedVideoIdsStates, (), (), Ads().mopub_idsStatesArr())
ADAPTER(void, showRewardedVideoAdWithID, (Text adId), (adId), Ads().showRewardedVideoAdWithViewController({}, adId))

// Events. Their parameters are a JSON object.
ENTRY(void, CustomEvent, _CustomEventWithKey, (Text name, Text parameters), (name, parameters),
      AnalyticsManager::customEventWithKey(name, parameters))
ENTRY(void, UmengCustomEvent, _UmengCustomEventWithKey, (Text name, Text parameters), (name, parameters),
      AnalyticsManager::umengCustomEventWithKey(name, parameters))
ENTRY(void, FirebaseCustomEvent, _FirebaseCustomEventWithKey, (Text name, Text parameters), (name, parameters),
      AnalyticsManager::firebaseCustomEventWithKey(name, parameters))
ENTRY(void, AppsFlyerCustomEvent, _AppsFlyerCustomEventWithKey, (Text name, Text parameters), (name, parameters),
      AnalyticsManager::appsFlyerCustomEventWithKey(name, parameters))
ENTRY(void, FacebookCustomEvent, _FacebookCustomEventWithKey, (Text name, Text parameters), (name, parameters),
      AnalyticsManager::facebookCustomEventWithKey(name, parameters))
ENTRY(void, FacebookCustomEvent, _FacebookCustomEventWithKeyValueToSum, (Text name, Text parameters, double valueToSum),
      (name, parameters, valueToSum), AnalyticsManager::facebookCustomEventWithKey(name, valueToSum, parameters))
ENTRY(void, StartLevel, _StartLevel, (Text level), (level), AnalyticsManager::startLevel(level))
ENTRY(void, FinishLevel, _FinishLevel, (Text level), (level), AnalyticsManager::finishLevel(level))
ENTRY(void, FailLevel, _FailLevel, (Text level), (level), AnalyticsManager::failLevel(level))
ENTRY(void, BuyWithItem, _BuyWithItem, (Text item, int amount, double price), (item, amount, price),
      AnalyticsManager::buyWithItem(item, amount, price))
ENTRY(void, UseWithItem, _UseWithItem, (Text item, int amount, double price), (item, amount, price),
      AnalyticsManager::useWithItem(item, amount, price))
ENTRY(void, Bonus, _BonusSource, (double coin, int source), (coin, source), AnalyticsManager::bonus(coin, source))
ENTRY(void, Bonus, _BonusAmount, (Text item, int amount, double price, int source), (item, amount, price, source),
      AnalyticsManager::bonus(item, amount, price, source))
ENTRY(void, PayWithCash, _PayWithCashIsTest, (double cash, Text productId), (cash, productId),
      AnalyticsManager::payWithCash(cash, false, productId))
ENTRY(void, PayWithCashCoin, _PayWithCashCoin, (double cash, int source, double coin), (cash, source, coin),
      AnalyticsManager::payWithCash(cash, source, coin))
ENTRY(void, PayWithCashItem, _PayWithCashItem, (double cash, int source, Text item, int amount, double price),
      (cash, source, item, amount, price), AnalyticsManager::payWithCash(cash, source, item, amount, price))
ADAPTER(void, setUserLevelId, (int level), (level), Ignore(level))
ADAPTER(std::string, getUmengDeviceID, (), (), AnalyticsManager::getUmengDeviceIDForIntegration())

// Notices of the desktop.
ENTRY(void, SetLocalNoticeWithID, _SetLocalNoticeWithID, (int id, Text title, Text body, int delayInSeconds),
      (id, title, body, delayInSeconds),
      PushManager::shareManager().setLocalNotificationWithID(std::to_string(id), title, body, delayInSeconds))
ENTRY(void, CancleLocalNotificationWithID, _CancleLocalNotificationWithID, (int id), (id),
      PushManager::shareManager().cancleLocalNotificationWithID(std::to_string(id)))
ENTRY(void, CancleAllLocalNotification, _CancleAllLocalNotification, (), (),
      PushManager::shareManager().cancleAllLocalNotification())

// Sign-in, sharing, web pages, reviews, feedback.
ENTRY(void, LoginUseAppleSign, _LoginUseAppleSign, (), (), SignIn().loginUseAppleSign())
ENTRY(void, LoginUseFacebook, _LoginUseFacebook, (), (), SignIn().loginUseFacebook())
ENTRY(void, FacebookLogOut, _FacebookLogOut, (), (), LoginManager::shareM().logOutFacebook())
ENTRY(void, ShareTextWithMsg, _ShareTextWithMsg, (Text message), (message), ShareText(message))
ENTRY(void, ShareToFacebookWithUrl, _ShareToFacebookWithUrl, (Text imagePath), (imagePath),
      Pages().shareToFacebookWithUrl("", imagePath))
ENTRY(void, ShareImageToFacebookGamingWithImagePath, _ShareImageToFacebookGamingWithImagePath,
      (Text imagePath, Text title), (imagePath, title),
      Pages().shareImageToFacebookGamingWithImagePath(imagePath, title))
ENTRY(void, ShareVideoToFacebookGamingWithImagePath, _ShareVideoToFacebookGamingWithImagePath,
      (Text videoPath, Text title), (videoPath, title),
      Pages().shareVideoToFacebookGamingWithVideoPath(videoPath, title))
ENTRY(void, LaunchFacebookPlayerFinderDialog, _LaunchFacebookPlayerFinderDialog, (), (),
      Pages().launchFacebookPlayerFinderDialog())
ENTRY(void, ShowWebViewWithUrl, _ShowWebViewWithUrl, (Text url), (url), Pages().showOneWebViewWithUrlStr(url))
ENTRY(void, ShowGameRecommendWebView, _ShowGameRecommendWebView, (), (), Pages().loadShareWebViewVC())
ADAPTER(void, ShowGameForumWebView, (), (), Pages().loadShareWebViewVC())
ENTRY(void, ShowForumWebViewVCWithGameIdUserId, _ShowForumWebViewVCWithGameIdUserId, (Text gameId, Text userId),
      (gameId, userId), Pages().loadForumWebViewVCWithGameId(gameId, userId, ""))
ENTRY(void, ShowForumWebViewVCWithGameIdEmail, _ShowForumWebViewVCWithGameIdEmail, (Text gameId, Text email),
      (gameId, email), Pages().loadForumWebViewVCWithGameId(gameId, "", email))
BOUND(void, _GotoAppStoreWriteReviewWithAppId, (Text appId), (appId),
      UnitlsManager::shareM().gotoAppStoreWriteReviewWithAppId(appId))
ENTRY(void, ShowSysReview, _ShowSysReview, (), (), UnitlsManager::shareM().showSysReview())
ENTRY(void, LoadFeedbackViewControllerWithDataStr, _LoadFeedbackViewControllerWithDataStr, (Text data), (data),
      UnitlsManager::shareM().loadFeedbackViewControllerWithData(data))
ADAPTER(void, loadFeedbackViewController, (), (), UnitlsManager::shareM().loadFeedbackViewControllerWithData(""))

// Scores and saved games. Their results come as messages.
ENTRY(void, GameCenterLogin, _GameCenterLogin, (), (), Scores().authPlayer())
ENTRY(void, SaveHighScore, _SaveHighScore, (Text leaderboardId, std::int64_t score), (leaderboardId, score),
      Scores().saveHighScoreWithLeaderboardId(leaderboardId, score))
ENTRY(void, ShowSystomGameCenterWithLeaderboardId, _ShowSystomGameCenterWithLeaderboardId,
      (Text leaderboardId, int timeScope), (leaderboardId, timeScope),
      Scores().ShowSystomGameCenterWithLeaderboardId(leaderboardId, timeScope))
BOUND(void, _DownLoadHighScoreWithTimeCount, (int timeScope, Text leaderboardId, int count),
      (timeScope, leaderboardId, count), Scores().downLoadHighScoreWithTime(timeScope, leaderboardId, count))
BOUND(void, _DownLoadHighScoreWithTime, (int timeScope, Text leaderboardId), (timeScope, leaderboardId),
      Scores().downLoadHighScoreWithTime(timeScope, leaderboardId))
ENTRY(void, UploadAcrive, _UploadAcrive, (Text data), (data), Scores().uploadAcriveWithDataStr(data, theSave))
ENTRY(void, UploadAcrive, _UploadAcriveWithName, (Text name, Text data), (name, data),
      Scores().uploadAcriveWithDataStr(data, name))
ENTRY(void, DownloadOneSavedAcrive, _DownloadOneSavedAcrive, (), (), Scores().loadSaveData(theSave))
ENTRY(void, DownloadOneSavedAcrive, _DownloadOneSavedAcriveWithName, (Text name), (name), Scores().loadSaveData(name))
ENTRY(void, DownloadAllSavedAcrive, _DownloadAllSavedAcrive, (), (), Scores().fetchAllSavedGames())
ENTRY(void, DeleteOneSavedAcrive, _DeleteOneSavedAcrive, (Text name), (name), Scores().deleteSavedGamesWithName(name))
ENTRY(void, ResolveConflictingSavedGames, _ResolveConflictingSavedGames, (Text name, Text data), (name, data),
      Scores().resolveConflictingSavedGames(data, name))

// The device.
ENTRY(std::string, GetCurrentNetworkState, _GetCurrentNetworkState, (), (), Tools().getCurrentNetworkState())
ENTRY(std::string, GetDeviceIDFA, _GetDeviceIDFA, (), (), Tools().getDeviceIDFA().value_or(""))
ENTRY(std::string, GetDeviceIDFV, _GetDeviceIDFV, (), (), Tools().getDeviceIDFV().value_or(""))
ENTRY(bool, IsAbnormityScreen, _IsAbnormityScreen, (), (), Tools().isAbnormityScreen())
ENTRY(std::string, GetDeviceSystomVersion, _GetDeviceSystomVersion, (), (), Tools().getDeviceSystomVersion())
ENTRY(std::string, GetCarrierName, _GetCarrierName, (), (), Tools().getCarrierName())
ENTRY(std::string, GetDeviceVersion, _GetDeviceVersion, (), (), Tools().getDeviceVersion())
ENTRY(std::string, GetDeviceInfo, _GetDeviceInfo, (), (),
      convertNSDictionaryToJsonString(Tools().getDeviceInfo()).value_or(""))
ADAPTER(std::string, getDeviceUdid, (), (), Tools().getDeviceUdid().value_or(""))
ADAPTER(std::string, getUserPhoneName, (), (), Tools().getUserPhoneName())
ADAPTER(bool, hasAuthorizeWithType, (int type), (type), Tools().hasAuthorizeWithType(type))
ADAPTER(void, authorizeWithType, (int type), (type), Tools().authorizeWithType(type))
ADAPTER(void, showAlertViewWithTitle, (Text title, Text message, Text cancel, Text setting),
        (title, message, cancel, setting), Tools().showAlertViewWithTitle(title, message, cancel, setting))

// The publisher's web services. Their results come as messages with the name of the method.
BOUND(void, _InitServicesGameIDIsDebug, (Text gameId, Text gameSecret, int isDebug), (gameId, gameSecret, isDebug),
      StartServices(gameId, gameSecret, isDebug != 0))
BOUND(void, _InitServicesGameIDBaseUrl, (Text gameId, Text gameSecret, Text baseUrl), (gameId, gameSecret, baseUrl),
      StartServices(gameId, gameSecret, std::string(baseUrl)))
API_ENTRY(void, ConfigSyncWithAppVer, _ConfigSyncWithAppVer, (Text appVersion, int lastVersion),
          (appVersion, lastVersion), Api().configSyncWithAppVer(appVersion, lastVersion))
API_ENTRY(void, ConfigServerInfo, _ConfigServerInfo, (), (), Api().configServerinfo())
API_ENTRY(void, UserLoginWithMarkId, _UserLoginWithMarkId, (Text markId, int type, Text name, Text iconUrl),
          (markId, type, name, iconUrl), Api().userLoginWithMarkId(markId, type, name, iconUrl))
API_ENTRY(void, UserSyncWithArchive, _UserSyncWithArchive, (Text archive, int archiveVersion),
          (archive, archiveVersion), Api().userSyncWithArchive(archive, archiveVersion))
API_ENTRY(void, UserHeartbeat, _UserHeartbeat, (), (), Api().userHeartbeat())
API_ENTRY(void, UserUploadScoreWithScore, _UserUploadScoreWithScore, (int score, Text info, Text rankingId),
          (score, info, rankingId), Api().userUploadScoreWithScore(score, info, rankingId))
API_ENTRY(void, UserGetUserRankWithRankingId, _UserGetUserRankWithRankingId, (Text rankingId), (rankingId),
          Api().userGetUserRankWithRankingId(rankingId))
API_ENTRY(void, GetActivitiesWithChannel, _GetActivitiesWithChannel, (Text channel, Text language), (channel, language),
          Api().getActivitiesWithChannel(channel, language))
API_ENTRY(void, GetGameAnoncementsWithChannel, _GetGameAnoncementsWithChannel,
          (Text channel, Text version, Text language), (channel, version, language),
          Api().getGameAnoncementsWithChannel(channel, version, language))
API_ENTRY(void, FeedBackSubmitWithMsg, _FeedBackSubmitWithMsg, (Text message, Text contact, Text docInfo),
          (message, contact, docInfo), Ads().feedbackSubmitWithMsg(message, contact, docInfo))
API_ENTRY(void, GamekeyinfoUploadWithInfoJson, _GamekeyinfoUploadWithInfoJson, (Text info), (info),
          Api().gamekeyinfoUploadWithInfoJson(info))
ADAPTER(void, userSyncStream, (), (), Api().userSyncStream())
ADAPTER(void, userLeaderboard, (), (), Api().userLeaderboard())
ADAPTER(void, getAllGoods, (), (), Api().getAllGoods())

#undef ENTRY
#undef API_ENTRY
#undef BOUND
#undef ADAPTER
