#include "game/services/ads/ad_placement.h"
#include "engine/base/log.h"
#include "game/online/switches/cached_condition.h"
#include "game/services/ads/ad_service.h"
#include "game/services/ads/remote_config.h"
#include "game/services/analytics.h"

// A moment far ahead counts as long ago: the machine's date has been corrected since.
static bool IsOver(std::int64_t wait, std::int64_t since, std::int64_t now) { return std::abs(now - since) >= wait; }

bool AdPlacement::IntervalElapsed() const {
    return IsUsable() && loaded && expiryMinutes != 0 &&
           IsOver(expiryMinutes, loadedAtMinutes, RemoteConfig::NowMinutes());
}

bool AdPlacement::HasFreshAd() const { return IsUsable() && loaded && !IntervalElapsed(); }

bool AdPlacement::IsRetryWaiting() {
    if (!retryWaiting || id == 0) return false;
    const bool isOver = IsOver(retryWaitSeconds, retryWaitStart, RemoteConfig::NowSeconds());
    if (isOver) RemoteConfig::ResetCooldown(*this);
    else LogNote("ads: " + name + " waits before the next try");
    return !isOver;
}

bool AdPlacement::IsKindReady() const { return CachedCondition::Evaluate() ? HasFreshAd() : AdService::IsReady(*this); }

bool AdPlacement::SyncReadyState(bool force) {
    if (!IsUsable()) return false;
    const bool providerReady = (pollsReadiness && CachedCondition::Evaluate()) || IsKindReady();
    const bool fresh = HasFreshAd();
    if (IntervalElapsed() || (pollsReadiness && !force) || providerReady == fresh) return fresh;
    if (fresh) RemoteConfig::MarkLoadFinished(adUnitId, false, true);
    else RemoteConfig::MarkLoadStarted(adUnitId, true);
    return HasFreshAd();
}

bool AdPlacement::RequestLoad(bool logIt) {
    if (!IsUsable() || IsRetryWaiting()) return false;
    if (pollsReadiness) {
        if (IntervalElapsed()) RemoteConfig::ClearLoading(*this);  // so that it can be believed again
        SyncReadyState(true);
    }
    if (loading || HasFreshAd()) return false;
    if (!pollsReadiness) RemoteConfig::SetLoadRequested(*this, true);
    if (logIt) Analytics::LogEvent("ad_request", name + "-" + adUnitId);
    AdService::StartLoad(*this);
    return true;
}

bool AdPlacement::TryShow() {
    if (!IsUsable()) return false;
    if (!HasFreshAd() || !IsKindReady()) {
        RemoteConfig::OnAdClosed(*this, false);
        RequestLoad(true);
        return false;
    }
    RemoteConfig::ClearLoading(*this);
    AdService::Show(*this);
    Analytics::LogEvent("ad_show", name + "-" + adUnitId);
    return true;
}
