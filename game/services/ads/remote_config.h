#pragma once

#include "engine/base/ordered_map.h"
#include "engine/base/signal.h"
#include "game/data/tables/json_field.h"
#include "game/save/saved_value.h"
#include "game/services/ads/ad_placement_list.h"

#include <map>
#include <memory>

struct AdTrigger {  // an occasion for an ad
    std::string name;
    int listId = 0;  // 0: it shows nothing
};

namespace AdTriggers {
constexpr auto anyTime = "any_time";           // its list says whether there are videos at all, and is kept loaded
constexpr auto startup = "startup";            // the game starts, or is back
constexpr auto interstitial = "interstitial";  // developers want to see one
}

struct AdRequest {  // somebody's wish to show one
    std::string triggerName, reason;
    int mode = 1;
};

struct UpdateOffer {  // of a newer program
    std::string version;
    int percent = -1;      // of the players who get it
    bool isForUs = false;  // we are among those players
};

struct RemoteConfigInfo {
    int minVersion = 0, version = 0, extraValue = 0;  // version 0: there is no configuration
    bool usingServerCopy = false;
    std::map<std::string, std::string> texts;
};

// Which ads there are, for which occasion, and what the player has decided about them. The configuration stands in
// assets/ads; a newer one can come from a server.
class RemoteConfig {
public:
    void SetUp() { LoadAll(); }
    static void Reload() { Service<RemoteConfig>().LoadAll(); }
    static const RemoteConfigInfo& get_Info() { return Service<RemoteConfig>().info; }
    static std::string GetText(const std::string& key);
    static int get_ExtraValue();
    static bool HasFeatureBit(int bit);

    // Asks the server for a newer configuration, once in a game. What comes counts from the next start on.
    static void FetchServerConfig();
    static void ApplyServerConfig(const JsonField& answer);
    // A number that the server keeps under this key. None: it didn't answer.
    static void Fetch(const std::string& key, std::function<void(std::optional<int>)> done);

    // What the player has decided. Bought ads stay away; prizes come without them.
    static bool get_AdsRemoved() { return Service<RemoteConfig>().adsRemoved; }
    static void SetAdsRemoved(bool alsoAdsOff);
    static void ClearAdsRemoved();
    static void ReloadAdsFlags();
    static bool get_AdsSwitch() { return Service<RemoteConfig>().adsSwitch; }
    static void SetAdsSwitch(bool on);
    static void ApplyAdsSwitch() { SetAdsSwitch(get_AdsSwitch()); }
    static bool MayStart(const AdPlacementList& list);
    static bool AreVideosOn();  // whether or not one is loaded

    // Look-ups; null when there is none.
    static AdPlacementList* Get(int listId);
    static AdPlacement* GetAdEntry(int id);
    static const AdTrigger* GetByName(const std::string& trigger);
    static std::vector<AdPlacement*> GetPlacementsByUnitKey(const std::string& adUnitId);

    // Occasions, by name.
    static AdPlacementList* ListOf(const std::string& trigger);
    static bool StartTrigger(const std::string& name, bool force, bool restart);
    static void StartAllTriggers();
    static void StopTrigger(const std::string& name);
    static bool CanShowTrigger(const std::string& name, int pageCount);
    static bool SyncTrigger(const std::string& name, bool force);  // is an ad ready?
    static AdPlacement* ShowTrigger(const std::string& name, const std::string& reason,
                                    AdPlacementList::Callback callback);
    static AdPlacement* ShowRequest(const AdRequest& request, AdPlacementList::Callback callback);
    static void ReportOpportunity(const std::string& name, const std::string& reason);
    static int CountPagesToLoad(const std::string& name, bool countPageLimited);
    static AdPlacementList::Progress GetTriggerProgress(const std::string& name);
    static int GetTriggerPageCount(const std::string& name);
    static int GetTriggerPageSize(const std::string& name);
    static int GetTriggerWaitSeconds(const std::string& name);
    static int GetTriggerSecondsPerPage(const std::string& name);
    static void Watch(const std::string& name, float interval, float firstDelay);  // starts its list again and again
    static void Unwatch(const std::string& name);

    // What an ad unit reports counts for all its places.
    static void MarkLoadStarted(const std::string& adUnitId, bool force);                        // an ad is held now
    static void MarkLoadFinished(const std::string& adUnitId, bool startRetryWait, bool force);  // a load failed
    static void ClearLoading(const AdPlacement& placement);                                      // the ad was shown
    static void SetLoadRequested(const AdPlacement& placement, bool loading);
    static void SetDisabled(const AdPlacement& placement, bool disabled);
    static void ResetCooldown(const AdPlacement& placement);

    // Shows.
    static void AddShowing(AdPlacement& placement);
    static void OnAdOpened(AdPlacement& placement);
    static void OnAdClosed(AdPlacement& placement, bool success);
    static bool AskShowGate(AdPlacement* placement);
    static const std::vector<AdPlacement*>& get_Showing() { return Service<RemoteConfig>().showingAds; }
    Signal<AdPlacement&> adShown;
    Signal<AdPlacement&, bool> adClosed;
    std::function<bool(AdPlacement*)> showGate;  // none: every ad may come by itself

    // What servers may want to know of an occasion: it opened, closed, paid, was asked for. Nobody has to listen.
    enum class Step { Opened, Closed, Rewarded, Asked, Shown };
    Signal<Step, const std::string&, bool, const AdPlacement*> onStep;  // the ad, once there is one
    static void TellStep(Step step, const std::string& trigger, bool success, const AdPlacement* placement = nullptr);

    // The start of the ads, in this order.
    static std::vector<AdPlacement*> GetFormatPlacements();
    static void StartListsAtLaunch();
    static void StartAutoLoad();

    static std::int64_t NowSeconds();  // by the machine's clock
    static int NowMinutes() { return static_cast<int>(NowSeconds() / 60); }

    std::string tag;

    // Is there a newer program for this player? A server offers it to some of them first; who belongs to them is drawn once.
    using Offered = std::function<void(bool isOffered, const std::string& version, const std::string& text)>;
    static void CheckForUpdate(const Offered& done, int timeoutSeconds);
    static void QueryUpdateInfo(const std::function<void(const JsonField& offer)>& done, int timeoutSeconds);

    // Asking for an ad and waiting for it. Exactly one of onDone and onError is called. Codes: 0 it didn't come to its end,
    // 1 none could be loaded, 2 there is no network, 3 there is no such occasion.
    static void RunRequest(const AdRequest& request, std::function<void(int)> onError, std::function<void(bool)> onBusy,
                           std::function<void()> onDone);
    static int CheckRequest(const AdRequest& request);  // 0 ready, 1 to be waited for, else a code from above
    static void StartWaiting(const AdRequest& request, std::function<void(float)> onProgress,
                             std::function<void(bool)> onWaited);
    static bool TryShowAd(const std::string& name, const std::string& reason, AdPlacementList::Callback callback);
    static void ShowAdIfReady(const std::string& name, const std::string& reason, AdPlacementList::Callback callback,
                              bool checkRemoved);
    static void ShowOrStart(const std::string& name);

private:
    void LoadAll();
    void LoadHeader();
    void CopyPlacements(std::map<int, AdPlacement> configured);
    static void ReportReward(AdPlacement& placement, bool rewarded);
    void WatchTick();

    static constexpr auto serverCopy = "server_ads", serverTexts = "server_ad_texts";  // in the save

    RemoteConfigInfo info;
    int serverExtraValue = 0;  // of the last answer, also of one that didn't count
    bool fetching = false;
    std::vector<AdTrigger> triggers;
    std::map<int, std::unique_ptr<AdPlacementList>> lists;
    std::map<int, std::unique_ptr<AdPlacement>> placements;  // each list has its own copy of those that it shares
    std::vector<AdPlacement*> showingAds, autoLoadPlacements;
    std::vector<AdPlacementList*> watchedLists;
    float watchCountdown = 0, watchInterval = 0, autoLoadTimer = 0;
    SavedValue<bool> adsRemoved{"ads_removed"}, adsOff{"ads_off"}, adsSwitch{"ads_switch"};
    SavedValue<std::int64_t> featureBits{"feature_bits"};
    SavedValue<UpdateOffer> updateOffer{"update_offer"};
};
