#include "game/services/ads/remote_config.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "game/framework/app_bootstrap.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/save/keyed_value.h"
#include "game/services/ads/config_rows.h"
#include "game/services/analytics.h"

#include <fmt/format.h>

#include <algorithm>

static constexpr auto loadingTask = "loaded_ads", watchingTask = "watched_ads";

static RemoteConfig& Config() { return Service<RemoteConfig>(); }

// The configuration.
void RemoteConfig::LoadAll() {
    info = {};
    triggers.clear(), lists.clear(), placements.clear();
    showingAds.clear(), autoLoadPlacements.clear(), watchedLists.clear();
    for (const char* task : {loadingTask, watchingTask}) PerFrameCallbacker::RemoveFrameTask(task, true);
    LoadHeader();
    auto config = SaveStore::Load<ServerAdConfig>(serverCopy);
    info.usingServerCopy = info.version != 0 && config.version >= info.version;
    if (info.usingServerCopy) {
        info.minVersion = config.minVersion, info.version = config.version, info.extraValue = config.extraValue;
    } else {
        ReadAdConfig("triggers", config.triggers.map);
        ReadAdConfig("lists", config.lists.map);
        ReadAdConfig("placements", config.placements.map);
    }
    for (const auto& [name, row] : config.triggers.map)
        triggers.push_back({name, Shortcuts::Parse<int>(AppBootstrap::SelectVersionText(row.list))});
    for (auto& [id, row] : config.lists.map) {
        auto list = std::make_unique<AdPlacementList>(std::move(row));
        list->SetId(id);
        lists.emplace(id, std::move(list));
    }
    CopyPlacements({config.placements.map.begin(), config.placements.map.end()});
}

void RemoteConfig::LoadHeader() {
    AdHeaderRow header;
    ReadAdConfig("header", header);
    info.minVersion = header.minVersion, info.version = header.version, info.extraValue = header.extraValue;
    const auto newer = SaveStore::Load<std::string>(serverTexts);
    KeyValueTable texts;
    texts.Parse(newer.empty() ? header.texts : newer);
    info.texts = texts.values;
}

constexpr int mostPlacements = 1'000'000;  // only a damaged copy of the server's list has larger numbers

// Place 7 in two lists is 700 in the first and 701 in the second.
void RemoteConfig::CopyPlacements(std::map<int, AdPlacement> configured) {
    std::erase_if(configured, [](const auto& each) { return std::abs(each.first) > mostPlacements; });
    placements.emplace(0, std::make_unique<AdPlacement>());
    std::map<int, int> copies;
    for (auto& [listId, list] : lists)
        for (const int id : list->placementIds) {
            if (id == 0) {
                list->placements.push_back(placements[0].get());
                continue;
            }
            const auto found = configured.find(id);
            if (found == configured.end()) continue;
            const bool isAgain =
                std::ranges::count(list->placements, id, [](const AdPlacement* each) { return each->id / 100; }) > 0;
            if (!isAgain) ++copies[id];
            auto& copy = placements[id * 100 + copies[id] - 1];
            if (!copy) {
                copy = std::make_unique<AdPlacement>(found->second);
                copy->id = id * 100 + copies[id] - 1;
                copy->groupId = listId;
            }
            list->placements.push_back(copy.get());
        }
}

std::string RemoteConfig::GetText(const std::string& key) {
    const auto found = Config().info.texts.find(key);
    return found == Config().info.texts.end() ? "" : found->second;
}

int RemoteConfig::get_ExtraValue() {
    return Config().serverExtraValue != 0 ? Config().serverExtraValue : Config().info.extraValue;
}
bool RemoteConfig::HasFeatureBit(int bit) { return Config().featureBits >> (bit & 31) & 1; }
std::int64_t RemoteConfig::NowSeconds() { return static_cast<std::int64_t>(Service<Clock>().date); }

// What the player has decided.
void RemoteConfig::SetAdsRemoved(bool alsoAdsOff) {
    if (get_AdsRemoved()) return;
    Config().adsRemoved = true;
    if (alsoAdsOff) Config().adsOff = true;
}
void RemoteConfig::ClearAdsRemoved() {
    if (!get_AdsRemoved()) return;
    Config().adsRemoved = false;
    Config().adsOff = false;
}
void RemoteConfig::ReloadAdsFlags() {
    Config().adsRemoved.SetDefault(false);
    Config().adsOff.SetDefault(false);
}
void RemoteConfig::SetAdsSwitch(bool on) {
    if (Config().adsSwitch != on) Config().adsSwitch = on;
}

bool RemoteConfig::MayStart(const AdPlacementList& list) {
    return list.mode != 0 && !Config().adsOff && !(list.IsGoneWhenBought() && get_AdsRemoved());
}
bool RemoteConfig::AreVideosOn() {
    const AdPlacementList* list = ListOf(AdTriggers::anyTime);
    return list && MayStart(*list);
}

// Look-ups.
template <class T>
static T* Find(const std::map<int, std::unique_ptr<T>>& all, int id) {
    const auto found = all.find(id);
    return found == all.end() ? nullptr : found->second.get();
}
AdPlacementList* RemoteConfig::Get(int listId) { return Find(Config().lists, listId); }
AdPlacement* RemoteConfig::GetAdEntry(int id) { return Find(Config().placements, id); }

const AdTrigger* RemoteConfig::GetByName(const std::string& trigger) {
    const auto found = std::ranges::find(Config().triggers, trigger, &AdTrigger::name);
    return found == Config().triggers.end() ? nullptr : &*found;
}

std::vector<AdPlacement*> RemoteConfig::GetPlacementsByUnitKey(const std::string& adUnitId) {
    std::vector<AdPlacement*> found;
    for (const auto& [id, placement] : Config().placements)
        if (id != 0 && placement->adUnitId == adUnitId) found.push_back(placement.get());
    return found;
}

AdPlacementList* RemoteConfig::ListOf(const std::string& trigger) {
    const AdTrigger* found = GetByName(trigger);
    return found ? Get(found->listId) : nullptr;
}

// Occasions.
bool RemoteConfig::StartTrigger(const std::string& name, bool force, bool restart) {
    AdPlacementList* list = ListOf(name);
    if (list) list->Start(force, restart);
    return list;
}
void RemoteConfig::StartAllTriggers() {
    for (const AdTrigger& each : Config().triggers) StartTrigger(each.name, false, false);
}
void RemoteConfig::StopTrigger(const std::string& name) {
    if (AdPlacementList* list = ListOf(name)) list->Stop();
}
bool RemoteConfig::CanShowTrigger(const std::string& name, int pageCount) {
    const AdPlacementList* list = ListOf(name);
    return list && list->CanShow(pageCount, false);
}

bool RemoteConfig::SyncTrigger(const std::string& name, bool force) {
    AdPlacementList* list = ListOf(name);
    if (!list || (list->IsGoneWhenBought() && get_AdsRemoved())) return false;
    bool isReady = false;
    for (AdPlacement* each : list->placements) isReady |= each->SyncReadyState(force);
    return isReady;
}

AdPlacement* RemoteConfig::ShowTrigger(const std::string& name, const std::string& reason,
                                       AdPlacementList::Callback callback) {
    AdPlacementList* list = ListOf(name);
    if (!list || list->mode == 0) {
        if (callback) callback(nullptr, false);
        return nullptr;
    }
    if (!list->busy) list->reportTag = name, list->extra = reason;
    return list->TryShow(std::move(callback));
}
AdPlacement* RemoteConfig::ShowRequest(const AdRequest& request, AdPlacementList::Callback callback) {
    return ShowTrigger(request.triggerName, request.reason, std::move(callback));
}

static std::string WithReason(const std::string& name, const std::string& reason) {
    return reason.empty() ? name : name + "-" + reason;
}

void RemoteConfig::ReportOpportunity(const std::string& name, const std::string& reason) {
    const AdPlacementList* list = ListOf(name);
    if (list && !list->placements.empty())
        Analytics::OnAdOpportunity(list->placements.front()->format, WithReason(name, reason));
}

int RemoteConfig::CountPagesToLoad(const std::string& name, bool countPageLimited) {
    const AdPlacementList* list = ListOf(name);
    if (!list || list->pageSize == 0) return 0;
    int pages = 0;
    for (int start = 0; start < list->GetCount(); start += list->PageSize()) {
        const int end = std::min(list->GetCount(), start + list->PageSize());
        pages += std::any_of(
            list->placements.begin() + start, list->placements.begin() + end,
            [&](const AdPlacement* each) { return !each->pollsReadiness && !(countPageLimited && each->pageLimited); });
    }
    return pages;
}

AdPlacementList::Progress RemoteConfig::GetTriggerProgress(const std::string& name) {
    const AdPlacementList* list = ListOf(name);
    return list ? list->GetProgress() : AdPlacementList::Progress{.share = 100};
}
static int FieldOf(const std::string& name, int AdPlacementList::*field) {
    const AdPlacementList* list = RemoteConfig::ListOf(name);
    return list ? list->*field : 0;
}
int RemoteConfig::GetTriggerPageCount(const std::string& name) {
    const AdPlacementList* list = ListOf(name);
    return list ? list->GetPageCount() : 0;
}
int RemoteConfig::GetTriggerPageSize(const std::string& name) { return FieldOf(name, &AdPlacementList::pageSize); }
int RemoteConfig::GetTriggerWaitSeconds(const std::string& name) {
    return FieldOf(name, &AdPlacementList::waitSeconds);
}
int RemoteConfig::GetTriggerSecondsPerPage(const std::string& name) {
    return FieldOf(name, &AdPlacementList::pageWaitSeconds);
}

void RemoteConfig::Watch(const std::string& name, float interval, float firstDelay) {
    if (!GetByName(name)) throw std::invalid_argument("no occasion for ads is called " + name);
    AdPlacementList* list = ListOf(name);
    if (!list) return;
    RemoteConfig& config = Config();
    config.watchInterval = interval;
    if (config.watchedLists.empty()) {
        config.watchCountdown = firstDelay;
        PerFrameCallbacker::AddFrameTask(watchingTask, [] { Config().WatchTick(); });
    }
    if (std::ranges::count(config.watchedLists, list) == 0) config.watchedLists.push_back(list);
}

void RemoteConfig::Unwatch(const std::string& name) {
    if (!GetByName(name)) throw std::invalid_argument("no occasion for ads is called " + name);
    auto& watched = Config().watchedLists;
    if (std::erase(watched, ListOf(name)) > 0 && watched.empty())
        PerFrameCallbacker::RemoveFrameTask(watchingTask, true);
}

void RemoteConfig::WatchTick() {
    watchCountdown -= PerFrameCallbacker::GetDeltaTime();
    if (watchCountdown > 0) return;
    if (std::ranges::none_of(showingAds, &AdPlacement::FillsScreen))
        for (AdPlacementList* each : std::vector(watchedLists)) each->Start(false, false);
    watchCountdown = watchInterval;
}

// What units report. The first place that polls ends it: its provider tells by itself.
static std::vector<AdPlacement*> Reached(const std::string& adUnitId, bool force) {
    std::vector<AdPlacement*> all = RemoteConfig::GetPlacementsByUnitKey(adUnitId);
    if (!force) all.erase(std::ranges::find_if(all, &AdPlacement::pollsReadiness), all.end());
    return all;
}

// Also for those that poll, since all places of a unit wait for its load.
static void EndLoading(const std::string& adUnitId) {
    for (AdPlacement* each : RemoteConfig::GetPlacementsByUnitKey(adUnitId)) each->loading = false;
}

static void LogAd(const char* what, const AdPlacement& placement) {
    LogNote(fmt::format("ads: {} {}", what, placement.name));
}

void RemoteConfig::MarkLoadStarted(const std::string& adUnitId, bool force) {
    const auto reached = Reached(adUnitId, force);
    EndLoading(adUnitId);
    for (AdPlacement* each : reached) each->loaded = true, each->loadedAtMinutes = NowMinutes();
    if (reached.empty()) return;
    LogAd("loaded", *reached.front());
    Analytics::LogEvent("ad", "loaded-" + reached.front()->name + "-" + adUnitId);
}

void RemoteConfig::MarkLoadFinished(const std::string& adUnitId, bool startRetryWait, bool force) {
    const auto reached = Reached(adUnitId, force);
    EndLoading(adUnitId);
    for (AdPlacement* each : reached) {
        if (startRetryWait && each->retryWaitSeconds > 0)
            each->retryWaiting = true, each->retryWaitStart = NowSeconds();
        each->loaded = false;
        each->loadedAtMinutes = 0;
    }
    if (!reached.empty()) LogAd(startRetryWait ? "not loaded, it waits:" : "not loaded:", *reached.front());
}

void RemoteConfig::ClearLoading(const AdPlacement& placement) {
    for (AdPlacement* each : GetPlacementsByUnitKey(placement.adUnitId))
        each->loaded = each->loading = false, each->loadedAtMinutes = 0;
}
void RemoteConfig::SetLoadRequested(const AdPlacement& placement, bool loading) {
    for (AdPlacement* each : GetPlacementsByUnitKey(placement.adUnitId))
        each->loading = loading, each->loaded &= !loading;
}
void RemoteConfig::SetDisabled(const AdPlacement& placement, bool disabled) {
    for (AdPlacement* each : GetPlacementsByUnitKey(placement.adUnitId))
        each->disabled = disabled, each->loaded &= !disabled;
}
void RemoteConfig::ResetCooldown(const AdPlacement& placement) {
    for (AdPlacement* each : GetPlacementsByUnitKey(placement.adUnitId))
        each->retryWaiting = false, each->retryWaitStart = 0;
}

// Shows.
void RemoteConfig::TellStep(Step step, const std::string& trigger, bool success, const AdPlacement* placement) {
    Config().onStep.Send(step, trigger, success, placement);
}

void RemoteConfig::AddShowing(AdPlacement& placement) {
    Config().showingAds.push_back(&placement);
    Config().adShown.Send(placement);
}

void RemoteConfig::OnAdOpened(AdPlacement& placement) {
    LogAd("opened", placement);
    Analytics::OnAdEvent(placement.format);
    Analytics::LogEvent("ad", "opened-" + placement.name + "-" + placement.adUnitId);
    if (const AdPlacementList* list = Get(placement.groupId)) TellStep(Step::Opened, list->reportTag, true, &placement);
}

void RemoteConfig::OnAdClosed(AdPlacement& placement, bool success) {
    LogAd(success ? "came to its end:" : "ended early:", placement);
    std::erase(Config().showingAds, &placement);
    ReportReward(placement, success);
    Config().adClosed.Send(placement, success);
    AdPlacementList* list = Get(placement.groupId);
    if (!list) return;
    list->busy = false;
    // Last, and taken out first: whoever waits may ask for the next one within the call.
    if (const auto callback = std::exchange(list->pendingCallback, {}))
        Guard(nullptr, "ad", [&] { callback(&placement, success); });
    if (list->evaluateAfterResult) list->Start(false, true);
}

void RemoteConfig::ReportReward(AdPlacement& placement, bool rewarded) {
    const AdPlacementList* list = Get(placement.groupId);
    if (!list) return;
    TellStep(rewarded ? Step::Rewarded : Step::Closed, list->reportTag, rewarded, &placement);
    if (!rewarded) return;
    Analytics::LogEvent("ad", "reward-" + placement.name + "-" + placement.adUnitId);
    Analytics::OnAdRewardEvent(placement.format, WithReason(placement.name + "-" + list->reportTag, list->extra));
}

bool RemoteConfig::AskShowGate(AdPlacement* placement) { return !Config().showGate || Config().showGate(placement); }

// The start.
std::vector<AdPlacement*> RemoteConfig::GetFormatPlacements() {
    std::vector<AdPlacement*> found;
    std::vector<int> ids;
    for (const AdTrigger& each : Config().triggers)
        if (std::ranges::count(ids, each.listId) == 0) ids.push_back(each.listId);
    for (const int id : ids) {
        const AdPlacementList* list = Get(id);
        if (!list || list->mode == 0 || list->id == 0) continue;
        for (AdPlacement* each : list->placements) {
            const auto isSame = [&](const AdPlacement* other) {
                return other->format == each->format && other->kind == each->kind;
            };
            if (std::ranges::none_of(found, isSame)) found.push_back(each);
        }
    }
    return found;
}

void RemoteConfig::StartListsAtLaunch() {
    std::set<int> ids;
    for (const AdPlacement* each : GetFormatPlacements()) ids.insert(each->groupId);
    for (const int id : ids)
        if (AdPlacementList* list = Get(id); list && list->evaluateOnLoad) list->Start(false, false);
}

void RemoteConfig::StartAutoLoad() {
    RemoteConfig& config = Config();
    for (const auto& [id, placement] : config.placements)
        if (placement->pollsReadiness && GetPlacementsByUnitKey(placement->adUnitId).front() == placement.get())
            config.autoLoadPlacements.push_back(placement.get());
    if (config.autoLoadPlacements.empty()) return;
    PerFrameCallbacker::AddFrameTask(loadingTask, [] {
        RemoteConfig& config = Config();
        config.autoLoadTimer += Service<Clock>().unscaledDelta;
        if (config.autoLoadTimer <= 1) return;
        config.autoLoadTimer = 0;
        for (AdPlacement* each : config.autoLoadPlacements) each->RequestLoad(false);
    });
}
