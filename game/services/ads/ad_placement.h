#pragma once

#include <string>

enum class AdFormat { RewardedVideo = 1, Interstitial, Third, Fourth };

// One place for an ad, and what is known of the ad that it holds. Places with the same unit at the network share it.
struct AdPlacement {
    // Of the configuration.
    int id = 0;  // 0: it can't be used
    std::string name, formatKey, adUnitId;
    int expiryMinutes = 0;  // 0: never
    AdFormat format = AdFormat::RewardedVideo;
    int kind = 2;                 // who serves it: see AdService
    bool pollsReadiness = false;  // the provider loads by itself, so it is asked
    int retryWaitSeconds = 0;     // after a load that failed
    bool pageLimited = false;     // its list shows it only when its page has been loaded

    // Now.
    int groupId = 0;  // its list
    bool disabled = false;
    bool loaded = false, loading = false;
    int loadedAtMinutes = 0;
    bool retryWaiting = false;
    std::int64_t retryWaitStart = 0;  // seconds

    bool IsUsable() const { return id != 0 && !disabled; }
    bool IntervalElapsed() const;  // the ad is too old
    bool HasFreshAd() const;
    bool IsRetryWaiting();
    bool IsKindReady() const;         // says its provider
    bool SyncReadyState(bool force);  // believes the provider; returns HasFreshAd
    bool RequestLoad(bool logIt);     // true: it has begun
    bool TryShow();                   // false: it tells that it failed, and loads the next one

    bool IsGoneWhenBought() const { return format == AdFormat::Interstitial || format == AdFormat::Fourth; }
    bool FillsScreen() const { return format == AdFormat::RewardedVideo || format == AdFormat::Interstitial; }
};
