#include "game/data/program/settings_values.h"
#include "game/online/handed_down.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/services/accounts/install_identity.h"
#include "game/services/accounts/user_session.h"
#include "game/services/ads/config_rows.h"
#include "game/services/ads/remote_config.h"
#include "game/services/platform_service_host.h"
#include "game/services/sdk_callbacks.h"
#include "game/services/sdk_settings.h"

// Who is signed in, as the game's configuration wants it.
static std::optional<SettingsValues::Account> FindAccount(int loginMode) {
    enum { Cloud = 1, Server };
    if (loginMode == Cloud && CloudSaveManager::IsSignedIn())
        return SettingsValues::Account{*CloudSaveManager::GetPlayerId(), *CloudSaveManager::GetPlayerName()};
    const LocalUser* user = loginMode == Server ? UserSession::GetUserInfo() : nullptr;
    return user ? std::optional(SettingsValues::Account{user->id, user->name}) : std::nullopt;
}

void RegisterServices(Types& types) {
    types.Add<SdkSettings>()
        .Fields<&SdkSettings::bannerAdUnitIds, &SdkSettings::interstitialAdUnitIds, &SdkSettings::videoAdUnitIds>()
        .Fields<&SdkSettings::rewardedInterstitialAdUnitIds, &SdkSettings::openAdUnitIds>()
        .Fields<&SdkSettings::autoRequestInterval, &SdkSettings::iosAdmobId, &SdkSettings::appleAppId>()
        .Fields<&SdkSettings::iosUmengAppKey, &SdkSettings::iosPangleAppId, &SdkSettings::iosFacebookAppId>()
        .Fields<&SdkSettings::iosFacebookName, &SdkSettings::iosFacebookClientToken, &SdkSettings::iosGameId>()
        .Fields<&SdkSettings::iosGameSecret, &SdkSettings::androidAdmobId, &SdkSettings::androidUmengAppKey>()
        .Fields<&SdkSettings::androidPangleAppId, &SdkSettings::androidFacebookAppId,
                &SdkSettings::androidFacebookName>()
        .Fields<&SdkSettings::androidGameId, &SdkSettings::androidGameSecret, &SdkSettings::googleServicesId>()
        .Fields<&SdkSettings::umengChannel, &SdkSettings::initialisationVector>();

    types.Add<UpdateOffer>().Saved<&UpdateOffer::version, &UpdateOffer::percent, &UpdateOffer::isForUs>();
    types.Add<AdTriggerRow>().Saved<&AdTriggerRow::list>();
    types.Add<AdHeaderRow>()
        .Fields<&AdHeaderRow::minVersion, &AdHeaderRow::version, &AdHeaderRow::extraValue, &AdHeaderRow::texts>();
    types.Add<AdPlacementList>()
        .Saved<&AdPlacementList::mode, &AdPlacementList::waitSeconds, &AdPlacementList::pageSize>()
        .Saved<&AdPlacementList::pageWaitSeconds, &AdPlacementList::evaluateOnLoad>()
        .Saved<&AdPlacementList::evaluateAfterShow, &AdPlacementList::evaluateAfterResult>()
        .Saved<&AdPlacementList::pageLimitAll, &AdPlacementList::placementIds>();
    types.Add<AdPlacement>()
        .Saved<&AdPlacement::name, &AdPlacement::formatKey, &AdPlacement::adUnitId, &AdPlacement::expiryMinutes>()
        .Saved<&AdPlacement::format, &AdPlacement::kind, &AdPlacement::pollsReadiness>()
        .Saved<&AdPlacement::retryWaitSeconds, &AdPlacement::pageLimited>();
    types.Add<ServerAdConfig>()
        .Saved<&ServerAdConfig::minVersion, &ServerAdConfig::version, &ServerAdConfig::extraValue>()
        .Saved<&ServerAdConfig::triggers, &ServerAdConfig::lists, &ServerAdConfig::placements>();

    types.Add<PlatformServiceHost>().Methods<&PlatformServiceHost::OnJsCall, &PlatformServiceHost::OnLoadingUrl>();
    types.Add<AwardRow>()
        .Fields<&AwardRow::name, &AwardRow::description, &AwardRow::event, &AwardRow::threshold>()
        .Fields<&AwardRow::comparison, &AwardRow::platformId>();
    types.Add<LeaderboardRow>()
        .Fields<&LeaderboardRow::name, &LeaderboardRow::hero, &LeaderboardRow::lowerIsBetter>()
        .Fields<&LeaderboardRow::platformId>();
    types.Add<PendingNotice>().Saved<&PendingNotice::kind, &PendingNotice::text>();
    types.Add<LocalUser>().Saved<&LocalUser::kind, &LocalUser::id, &LocalUser::name, &LocalUser::token>();

    auto callbacks = types.Add<SdkCallbacks>();
    auto services = types.Add<SdkServicesCallbacks>();
#define ANSWER(delegate, brings, message, signal, carries) callbacks.Methods<&SdkCallbacks::message>();
#define TWIN(message, signal, carries) callbacks.Methods<&SdkCallbacks::message>();
#define REPLY(message, signal) services.Methods<&SdkServicesCallbacks::message>();
#define SAME_REPLY(message, signal) REPLY(message, signal)
#include "game/services/native/answers.h"
}

void StartAccounts(Services& services) {
    services.Start(&CloudSaveManager::SetUp);
    services.Add<LocalLogin>();
    LocalLogin::Authenticate();
    services.Start(&UserSession::SetUp);
    services.Start(&InstallIdentity::SetUp);

    Service<HandedDown>().user = [] {
        const LocalUser* user = UserSession::IsLoggedIn() ? UserSession::GetUserInfo() : nullptr;
        return user ? HandedDown::User{user->id, user->name, UserSession::GetToken()} : HandedDown::User();
    };
    Service<HandedDown>().onSessionLost = [] { UserSession::SetLoggedIn(false); };
    Service<SettingsValues>().findAccount = FindAccount;
}
