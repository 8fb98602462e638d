#include "game/services/ads/ad_service.h"
#include "engine/base/log.h"
#include "engine/system/application.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/online/consent.h"
#include "game/online/switches/cached_condition.h"
#include "game/services/ads/remote_config.h"

#include <fmt/format.h>

static constexpr float bypassLoadDelay = 2, bypassShowDelay = 1, startupDelay = 0.3f, startupPatience = 3;  // seconds

static void Later(float seconds, std::function<void()> call) {
    PerFrameCallbacker::AddTimer({}, std::move(call), false, seconds);
}

void AdService::SetUp() {
    for (const int kind : {1, 2, 4, 7}) rules[kind] = std::make_unique<AdKindRule>(kind);
    rules[11] = std::make_unique<AdKind11Wrapper>();
    Service<Application>().onPause.Add({}, [](bool paused) {
        if (!paused) OnConfigLoaded();
    });
}

AdKindRule* AdService::RuleOf(int kind) {
    const auto* rule = Service<AdService>().rules.Find(kind);
    return rule ? rule->get() : nullptr;
}

void AdService::Init() {
    RemoteConfig::Reload();
    RemoteConfig::FetchServerConfig();
    Service<Consent>().onAgreed.Add({}, RemoteConfig::FetchServerConfig);
    if (RemoteConfig::get_Info().version == 0) {
        Log("assets/ads has no version, so there are no ads");
        return;
    }
    for (const AdPlacement* each : RemoteConfig::GetFormatPlacements()) CreateUnits(*each);
    RemoteConfig::ApplyAdsSwitch();
    RemoteConfig::StartListsAtLaunch();
    RemoteConfig::StartAutoLoad();
    if (RemoteConfig::GetByName(AdTriggers::anyTime)) RemoteConfig::Watch(AdTriggers::anyTime, 15, 0);
}

void AdService::CreateUnits(const AdPlacement& placement) {
    if (AdKindRule* rule = RuleOf(placement.kind); rule && placement.kind != 7)
        rule->Init();  // that one is never enabled
}

bool AdService::IsReady(const AdPlacement& placement) {
    AdKindRule* rule = RuleOf(placement.kind);
    return rule && rule->IsReady(placement.format, placement.adUnitId);
}

void AdService::StartLoad(const AdPlacement& placement) {
    if (CachedCondition::Evaluate()) Later(bypassLoadDelay, [id = placement.adUnitId] { OnUnitLoadStarted(id); });
    else if (AdKindRule* rule = RuleOf(placement.kind)) rule->Load(placement.format, placement.adUnitId);
    else OnUnitLoadFinished(placement.adUnitId, false);
}

void AdService::Show(AdPlacement& placement) {
    if (CachedCondition::Evaluate()) {
        Later(bypassShowDelay, [id = placement.id] { PostResult(id, true); });
        return;
    }
    Service<AdService>().fullscreenShowing |= placement.FillsScreen();
    if (AdKindRule* rule = RuleOf(placement.kind)) rule->Show(placement.format, placement.id, placement.adUnitId);
    else PostResult(placement.id, false);
}

void AdService::ShowFormat3(const AdPlacement& placement) {
    if (placement.format == AdFormat::Third) LogNote("ads: nobody serves " + placement.name);
}

bool AdService::IsAdsRemoved() { return RemoteConfig::get_AdsRemoved(); }

// Reports.
void AdService::OnUnitLoadStarted(const std::string& id) { RemoteConfig::MarkLoadStarted(id, false); }
void AdService::OnUnitLoadFinished(const std::string& id, bool startRetryWait) {
    RemoteConfig::MarkLoadFinished(id, startRetryWait, false);
}

void AdService::PostShown(int placementId) {
    PerFrameCallbacker::Post([placementId] {
        if (AdPlacement* placement = RemoteConfig::GetAdEntry(placementId)) RemoteConfig::OnAdOpened(*placement);
    });
}

void AdService::PostResult(int placementId, bool success) {
    PerFrameCallbacker::Post([placementId, success] {
        AdPlacement* placement = RemoteConfig::GetAdEntry(placementId);
        if (!placement) return;
        if (placement->FillsScreen()) Later(0.5f, [] { Service<AdService>().fullscreenShowing = false; });
        RemoteConfig::OnAdClosed(*placement, success);
    });
}

// The ad of the start. The first one may still be on its way; but none comes so late that it would interrupt the player.
void AdService::OnConfigLoaded() { AskForStartupAd(startupPatience); }

void AdService::AskForStartupAd(float patience) {
    AdService& service = Service<AdService>();
    const bool may = !IsAdsRemoved() && service.startupShowEnabled && !service.fullscreenShowing;
    if (may && !std::exchange(service.startupShowPending, true))
        Later(startupDelay, [=] { ShowStartupAd(patience - startupDelay); });
}

void AdService::ShowStartupAd(float patience) {
    Service<AdService>().startupShowPending = false;
    if (IsAdsRemoved()) return;
    AdPlacementList* list = RemoteConfig::ListOf(AdTriggers::startup);
    const bool isReady = list && RemoteConfig::SyncTrigger(AdTriggers::startup, true);
    if (list && !isReady && patience > 0) return AskForStartupAd(patience);
    if (!RemoteConfig::AskShowGate(isReady ? list->PickNext(0, false) : nullptr)) return;
    RemoteConfig::ReportOpportunity(AdTriggers::startup, "");
    if (isReady) RemoteConfig::ShowTrigger(AdTriggers::startup, "", {});
}
