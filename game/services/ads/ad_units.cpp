#include "game/services/ads/ad_units.h"
#include "engine/base/log.h"
#include "game/services/ads/ad_service.h"
#include "game/services/native_bridge.h"
#include "game/services/sdk_bridge.h"
#include "game/services/sdk_callbacks.h"

#include <fmt/format.h>

// Units.
void AdUnitBase::Init(const std::string& id) {
    adUnitId = id;
    format = AdFormat::RewardedVideo;
    rewarded = loadRequested = isLoaded = consumed = showing = false;
    placementId = 0;
}

void AdUnitBase::LogFormat(const std::string& line) const { LogNote(fmt::format("ads: {}: {}", Describe(), line)); }

void AdUnitBase::End(bool success) {
    isLoaded = showing = false;
    rule.Complete(placementId, success);
}

void RewardedVideoAdUnit::Init(const std::string& id) {
    AdUnitBase::Init(id);
    logTag = "video";
}

bool RewardedVideoAdUnit::IsReady() { return SdkBridge::HasRewardedVideo(); }

void RewardedVideoAdUnit::Show(int id) {
    if (!IsReady()) {
        rule.Complete(id, false);
        return;
    }
    placementId = id;
    rewarded = false;
    showing = true;
    SdkBridge::ShowRewardedVideoAd();
}

void RewardedVideoAdUnit::OnDidDisappear() {
    LogFormat(rewarded ? "watched to its end" : "closed early");
    if (showing) End(rewarded);  // after a failure it has ended already
}
void RewardedVideoAdUnit::OnShouldReward() { rewarded = true; }
void RewardedVideoAdUnit::OnShown() { AdService::PostShown(placementId); }
void RewardedVideoAdUnit::OnPlayFailed() {
    LogFormat("could not be shown");
    if (showing) End(false);
}

void CommandAdUnit::Load() {
    if (std::exchange(consumed, false)) AdService::OnUnitLoadFinished(adUnitId, false);  // that one is gone
    loadRequested = true;
    NativeBridge::SendWithCallback(adUnitId, static_cast<int>(format) - 1, [this](int code, const std::string&) {
        loadRequested = false;
        isLoaded = code == 0, consumed = code != 0;
        if (isLoaded) AdService::OnUnitLoadStarted(adUnitId);
        else AdService::OnUnitLoadFinished(adUnitId, true);
    });
}

void CommandAdUnit::Show(int id) {
    placementId = id;
    showing = true;
    NativeBridge::SendForShow(adUnitId, static_cast<int>(format) - 1, [this](int code, const std::string&) {
        consumed = true;
        if (code == 0) AdService::PostShown(placementId);
        End(code == 0);
    });
}

// Providers. Without units there is nothing to load or show.
AdUnitBase* AdKindRule::GetObject(const std::string& id) {
    const auto found = units.find(id);
    return found == units.end() ? nullptr : found->second.get();
}
AdUnitBase* AdKindRule::GetPending(int placementId) {
    const auto found = pending.find(placementId);
    return found == pending.end() ? nullptr : found->second.get();
}
AdUnitBase* AdKindRule::FindPendingByKey(const std::string& id) {
    for (const auto& [placement, unit] : pending)
        if (unit->get_AdUnitId() == id) return unit.get();
    return nullptr;
}

bool AdKindRule::IsReady(AdFormat, const std::string& id) {
    if (kind == 4) return enabled;
    AdUnitBase* unit = enabled ? GetObject(id) : nullptr;
    return unit && unit->IsReady();
}

void AdKindRule::Load(AdFormat, const std::string& id) { AdService::OnUnitLoadFinished(id, false); }

void AdKindRule::Show(AdFormat, int placementId, const std::string& id) {
    const auto unit = units.find(id);
    if (!enabled || unit == units.end()) {
        AdService::PostResult(placementId, false);  // or its list would wait for ever
        return;
    }
    const auto shown = unit->second;
    units.erase(unit);
    pending[placementId] = shown;
    shown->Show(placementId);
}

void AdKindRule::Complete(int placementId, bool success) {
    if (!enabled) return;
    if (const auto shown = pending.extract(placementId)) shown.mapped()->Detach();
    AdService::PostResult(placementId, success);
}

// The publisher's library.
void AdKind11Wrapper::Init() {
    if (std::exchange(enabled, true)) return;
    HearOfVideos(SdkCallbacks::Instance());
    HearOfInterstitials(SdkCallbacks::Instance());
}

void AdKind11Wrapper::HearOfVideos(SdkCallbacks& callbacks) {
    const auto hear = [&](auto& signal, void (RewardedVideoAdUnit::*happened)()) {
        signal.Add(&callbacks, [this, happened](auto&&...) {
            if (!pending.empty()) (static_cast<RewardedVideoAdUnit&>(*pending.begin()->second).*happened)();
        });
    };
    hear(callbacks.OnRewardedVideoDidAppear, &RewardedVideoAdUnit::OnShown);
    hear(callbacks.OnRewardedVideoAdShouldReward, &RewardedVideoAdUnit::OnShouldReward);
    hear(callbacks.OnRewardedVideoDidDisappear, &RewardedVideoAdUnit::OnDidDisappear);
    hear(callbacks.OnRewardedVideoAdDidFailToPlay, &RewardedVideoAdUnit::OnPlayFailed);
}

void AdKind11Wrapper::HearOfInterstitials(SdkCallbacks& callbacks) {
    callbacks.OnInterstitialDidLoadAd.Add(&callbacks,
                                          [this](const std::string& unit) { loadedInterstitials.insert(unit); });
    callbacks.OnInterstitialDidAppear.Add(&callbacks, [this](auto&) {
        hasAppeared = true;
        if (interstitialPlacementId) AdService::PostShown(interstitialPlacementId);
    });
    callbacks.OnInterstitialDidDisappear.Add(&callbacks, [this](const std::string& unit) {
        loadedInterstitials.erase(unit);
        EndInterstitial(true);
    });
    // Also told of one that should have appeared: then there was none.
    callbacks.OnInterstitialDidFailToLoad.Add(&callbacks, [this](auto&&...) {
        if (!interstitialPlacementId || hasAppeared) return;
        loadedInterstitials.clear();
        EndInterstitial(false);
    });
}

void AdKind11Wrapper::EndInterstitial(bool success) {
    if (const int placement = std::exchange(interstitialPlacementId, 0)) AdService::PostResult(placement, success);
}

bool AdKind11Wrapper::IsReady(AdFormat format, const std::string& id) {
    if (!enabled) return false;
    if (format == AdFormat::Interstitial) return !loadedInterstitials.empty();
    if (format != AdFormat::RewardedVideo) return false;
    AdUnitBase* unit = GetObject(id);
    return (unit ? *unit : CreateObject<RewardedVideoAdUnit>(id)).IsReady();
}

// The library loads by itself, so there is an ad already, or none. Whoever waits shall know.
void AdKind11Wrapper::Load(AdFormat format, const std::string& id) {
    if (IsReady(format, id)) AdService::OnUnitLoadStarted(id);
    else AdService::OnUnitLoadFinished(id, false);
}

void AdKind11Wrapper::Show(AdFormat format, int placementId, const std::string& id) {
    const bool isShowing = interstitialPlacementId != 0 || !pending.empty();
    const auto unit = units.find(id);
    if (enabled && !isShowing && format == AdFormat::Interstitial) {
        interstitialPlacementId = placementId;
        hasAppeared = false;
        SdkBridge::ShowInterstitialAd();
    } else if (enabled && !isShowing && unit != units.end()) {
        pending[placementId] = unit->second;
        unit->second->Show(placementId);
    } else {
        AdService::PostResult(placementId, false);
    }
}
