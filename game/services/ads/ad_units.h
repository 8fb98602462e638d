#pragma once

#include "engine/base/ordered_map.h"
#include "engine/scene/component.h"
#include "game/services/ads/ad_placement.h"

#include <map>
#include <memory>
#include <set>

class AdKindRule;
class SdkCallbacks;

// One unit of an ad network, as the game sees it.
class AdUnitBase : public Object {
public:
    explicit AdUnitBase(AdKindRule& rule) : rule(rule) {}
    virtual ~AdUnitBase() = default;

    virtual void Init(const std::string& adUnitId);
    virtual void Detach() {}  // a show is over
    virtual void Load() {}
    virtual void Show(int) {}
    virtual bool IsReady() { return false; }

    const std::string& get_AdUnitId() const { return adUnitId; }
    std::string Describe() const override { return logTag + " " + adUnitId; }

    bool loadRequested = false, isLoaded = false;
    bool consumed = false;  // its last ad is used up
    bool showing = false, rewarded = false;
    int placementId = 0;
    AdFormat format = AdFormat::RewardedVideo;

protected:
    void LogFormat(const std::string& line) const;
    void End(bool success);  // of a show

    AdKindRule& rule;
    std::string adUnitId, logTag = "ad";
};

// A video of the publisher's library, which loads it by itself. Whoever closes it before the prize gets none.
class RewardedVideoAdUnit : public AdUnitBase {
public:
    using AdUnitBase::AdUnitBase;
    void Init(const std::string& adUnitId) override;
    void Show(int placementId) override;
    bool IsReady() override;

    void OnDidDisappear();
    void OnShouldReward();
    void OnShown();
    void OnPlayFailed();
};

// One that is loaded and shown by a command to another platform: see NativeBridge. Nobody serves these now.
class CommandAdUnit : public AdUnitBase {
public:
    using AdUnitBase::AdUnitBase;
    void Load() override;
    void Show(int placementId) override;
    bool IsReady() override { return isLoaded; }
};

// A provider: its units, and which of them are being shown. What differs from one to the other is told by its rules.
class AdKindRule {
public:
    explicit AdKindRule(int kind) : kind(kind) {}
    virtual ~AdKindRule() = default;

    virtual void Init() { enabled = true; }
    virtual bool IsReady(AdFormat format, const std::string& adUnitId);
    virtual void Load(AdFormat format, const std::string& adUnitId);
    virtual void Show(AdFormat format, int placementId, const std::string& adUnitId);
    virtual void Complete(int placementId, bool success);

    template <class Unit>
    AdUnitBase& CreateObject(const std::string& adUnitId) {
        const auto unit = std::make_shared<Unit>(*this);
        unit->Init(adUnitId);
        units[adUnitId] = unit;
        return *unit;
    }
    AdUnitBase* GetObject(const std::string& adUnitId);  // null when there is none
    AdUnitBase* GetPending(int placementId);
    AdUnitBase* FindPendingByKey(const std::string& adUnitId);

    const int kind;
    bool enabled = false;

protected:
    std::map<std::string, std::shared_ptr<AdUnitBase>> units;
    std::map<int, std::shared_ptr<AdUnitBase>> pending;  // by the place that is shown
};

// The publisher's library. It shows one ad at a time, so all that it tells is about that one.
class AdKind11Wrapper : public AdKindRule {
public:
    AdKind11Wrapper() : AdKindRule(11) {}
    void Init() override;
    bool IsReady(AdFormat format, const std::string& adUnitId) override;
    void Load(AdFormat format, const std::string& adUnitId) override;
    void Show(AdFormat format, int placementId, const std::string& adUnitId) override;

private:
    void HearOfVideos(SdkCallbacks& callbacks);
    void HearOfInterstitials(SdkCallbacks& callbacks);
    void EndInterstitial(bool success);

    std::set<std::string> loadedInterstitials;
    // The interstitial that is being shown; 0: none.
    int interstitialPlacementId = 0;
    bool hasAppeared = false;
};
