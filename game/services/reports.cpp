#include "game/framework/app_bootstrap.h"
#include "game/framework/trusted_clock.h"
#include "game/online/consent.h"
#include "game/online/handed_down.h"
#include "game/online/reports/install_tracker.h"
#include "game/online/reports/net_check.h"
#include "game/online/reports/online_client.h"
#include "game/services/ads/remote_config.h"
#include "game/services/analytics.h"
#include "game/services/sdk_bridge.h"

#include <algorithm>

// The name of a place for ads says whose they are.
static std::string NetworkOf(const AdPlacement& placement) {
    std::string name = placement.name;
    std::ranges::transform(name, name.begin(), [](unsigned char each) { return std::toupper(each); });
    for (const auto& [word, network] : {std::pair("ADMOB", "AdMob"), std::pair("PANGLE", "Pangle"),
                                        std::pair("FACEBOOK", "Facebook"), std::pair("UNITY", "Unity")})
        if (name.find(word) != name.npos) return network;
    return "own";
}

static void TellServer(RemoteConfig::Step step, const std::string& trigger, bool success,
                       const AdPlacement* placement) {
    using enum RemoteConfig::Step;
    if (step == Asked) return OnlineClient::PostValue(MemberName(AdFormat::RewardedVideo), trigger, success);
    if (step == Shown) return OnlineClient::PostValue(MemberName(AdFormat::Interstitial), trigger, success);
    const AdEventRecord ad = {.placement = trigger,
                              .format = MemberName(placement->format),
                              .kind = std::to_string(placement->kind),
                              .network = NetworkOf(*placement),
                              .unit = placement->adUnitId};
    if (step == Opened) OnlineClient::ReportAdShown(ad);
    if (step == Rewarded) OnlineClient::ReportAdSuccess(ad);
    if (step == Closed) OnlineClient::ReportAdFailure(ad);
}

// Where there is no time service, or the player hasn't agreed yet, the machine's date counts.
static void StartClock() {
    std::vector<std::string> addresses = {Consent::Address(&AppSettingsRow::timeUrl),
                                          Consent::Address(&AppSettingsRow::fallbackTimeUrl)};
    if (App::IsInRegion()) std::swap(addresses[0], addresses[1]);
    TrustedClock::EnableSync(addresses);
    TrustedClock::RequestSync();
}

// The servers that count hear of ads, sessions and reviews, and analytics of what went wrong there.
void StartReports(Services& services) {
    Service<HandedDown>().days = [] {
        return HandedDown::Days{.played = Analytics::GetDayIndex(), .sinceFirst = Analytics::GetDaysSinceFirst()};
    };
    Service<HandedDown>().logEvent = [](const std::string& event, const std::string& value) {
        Analytics::LogEvent(event, value);
    };
    services.Start(&OnlineClient::SetUp);
    // A program that is older than the save must not change it, so it has no queue.
    OnlineClient::SetEnabled(Analytics::IsNativeOrChannel2On() && AppBootstrap::CheckVersionCode());
    services.Add<InstallTracker>();
    Service<RemoteConfig>().onStep.Add({}, TellServer);
    Service<Analytics>().onReport.Add({}, &OnlineClient::OnAttributionReport);
    Service<Analytics>().onServerEvent.Add({}, [](const std::string& event) {
        if (event == "session_start") InstallTracker::ReportSessionStart();
        if (event == "video_shown") InstallTracker::ReportAdShow();
        if (event == "video_completed") InstallTracker::ReportAdReward();
    });
    Service<App>().onReviewRequested.Add({}, &InstallTracker::ReportReview);

    StartClock();
    Service<Consent>().onAgreed.Add({}, StartClock);
    services.Start(&NetCheck::SetUp);
    Service<NetCheck>().onDrift.Add({}, [](const std::string& drift) {
        Value::Map parameters;
        parameters["drift"] = drift + App::GetCountryCode();
        SdkBridge::CustomEvent("clock_drift", parameters);
    });
}
