#include "game/services/ads/config_rows.h"
#include "game/services/ads/remote_config.h"
#include "game/services/platform_service_host.h"
#include "game/services/sdk_callbacks.h"
#include "game/services/sdk_settings.h"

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

    types.Add<AdTriggerRow>().Fields<&AdTriggerRow::list>();
    types.Add<AdHeaderRow>()
        .Fields<&AdHeaderRow::minVersion, &AdHeaderRow::version, &AdHeaderRow::extraValue, &AdHeaderRow::texts>();
    types.Add<AdPlacementList>()
        .Fields<&AdPlacementList::mode, &AdPlacementList::waitSeconds, &AdPlacementList::pageSize>()
        .Fields<&AdPlacementList::pageWaitSeconds, &AdPlacementList::evaluateOnLoad>()
        .Fields<&AdPlacementList::evaluateAfterShow, &AdPlacementList::evaluateAfterResult>()
        .Fields<&AdPlacementList::pageLimitAll, &AdPlacementList::placementIds>();
    types.Add<AdPlacement>()
        .Fields<&AdPlacement::name, &AdPlacement::formatKey, &AdPlacement::adUnitId, &AdPlacement::expiryMinutes>()
        .Fields<&AdPlacement::format, &AdPlacement::kind, &AdPlacement::pollsReadiness>()
        .Fields<&AdPlacement::retryWaitSeconds, &AdPlacement::pageLimited>();

    types.Add<PlatformServiceHost>().Methods<&PlatformServiceHost::OnJsCall, &PlatformServiceHost::OnLoadingUrl>();
    auto callbacks = types.Add<SdkCallbacks>();
    auto services = types.Add<SdkServicesCallbacks>();
#define ANSWER(delegate, brings, message, signal, carries) callbacks.Methods<&SdkCallbacks::message>();
#define TWIN(message, signal, carries) callbacks.Methods<&SdkCallbacks::message>();
#define REPLY(message, signal) services.Methods<&SdkServicesCallbacks::message>();
#define SAME_REPLY(message, signal) REPLY(message, signal)
#include "game/services/native/answers.h"
}
