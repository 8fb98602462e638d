#include "engine/base/clock.h"
#include "engine/system/application.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/online/switches/cached_condition.h"
#include "game/services/ads/ad_service.h"
#include "game/services/ads/remote_config.h"

#include <fmt/format.h>

#include <algorithm>

namespace {
// Why somebody got no prize.
enum Code { NotToItsEnd, NothingLoaded, NoNetwork, NoSuchOccasion };
}
static constexpr int ready = 0, toBeWaitedFor = 1;

static void Call(const auto& callback, auto... values) {
    if (callback) callback(values...);
}

// Shows from the disk need no network.
static bool NeedsNetwork(const AdPlacementList& list) {
    return std::ranges::any_of(list.placements, [](const AdPlacement* each) { return each->kind != 11; });
}

int RemoteConfig::CheckRequest(const AdRequest& request) {
    const std::string& name = request.triggerName;
    ReportOpportunity(name, request.reason);
    const AdPlacementList* list = ListOf(name);
    int answer = ready;
    if (!list) {
        answer = NoSuchOccasion;
    } else if (NeedsNetwork(*list) && !Application::IsOnline()) {
        answer = NoNetwork;
    } else {
        SyncTrigger(name, false);
        answer = CanShowTrigger(name, request.mode) ? ready : toBeWaitedFor;
        StopTrigger(name);
    }
    if (answer != toBeWaitedFor) TellStep(Step::Asked, name, answer == ready);
    return answer;
}

void RemoteConfig::RunRequest(const AdRequest& request, std::function<void(int)> onError,
                              std::function<void(bool)> onBusy, std::function<void()> onDone) {
    const bool tellsBusy = CachedCondition::Evaluate();
    SavedValue<bool> first{"first_ad_request", true};
    if (first) first = false;

    const auto end = [=](AdPlacement*, bool success) {
        if (success) Call(onDone);
        else Call(onError, NotToItsEnd);
    };
    const int answer = CheckRequest(request);
    if (answer == ready) {
        if (tellsBusy) Call(onBusy, true);
        ShowRequest(request, [=](AdPlacement* placement, bool success) {
            if (tellsBusy) Call(onBusy, false);
            end(placement, success);
        });
    } else if (answer == toBeWaitedFor) {
        Call(onBusy, true);
        StartWaiting(request, {}, [=](bool isReady) {
            if (!isReady) {
                Call(onError, NothingLoaded);
                Call(onBusy, false);
                return;
            }
            const auto isBusy = std::make_shared<bool>(true);  // whichever comes first
            const auto over = [=] {
                if (std::exchange(*isBusy, false)) Call(onBusy, false);
            };
            PerFrameCallbacker::AddTimer({}, over, false, 1.2f);
            ShowRequest(request, [=](AdPlacement* placement, bool success) {
                over();
                end(placement, success);
            });
        });
    } else {
        Call(onError, answer);
    }
}

namespace {
// Waits until an ad is there, or until all have been asked. What is told to the player never jumps.
class AdWaitRoutine {
public:
    AdWaitRoutine(AdRequest request, std::function<void(float)> onProgress, std::function<void(bool)> onWaited)
        : request(std::move(request)),
          onProgress(std::move(onProgress)),
          onWaited(std::move(onWaited)) {}

    bool Step() {  // whether it goes on
        AdPlacementList* list = RemoteConfig::ListOf(request.triggerName);
        if (!list) return End(false);
        const AdPlacementList::Progress progress = list->GetProgress();
        const bool canShow = list->CanShow(request.mode != 0 ? progress.pages : 0, false);
        if (list->pageWaitSeconds != 0) Count(*list, progress.share * 100);
        else Follow(*list, progress);
        Approach();
        if (!canShow && shown != 100) return true;
        if (!canShow && !RemoteConfig::SyncTrigger(request.triggerName, true)) {
            if (list->evaluateAfterShow || list->evaluateAfterResult) list->Start(false, true);
            return End(false);
        }
        list->Stop();
        return End(true);
    }

private:
    void Count(const AdPlacementList& list, float loaded) {
        if (phase == 0) {
            const int pages = RemoteConfig::CountPagesToLoad(request.triggerName, false);
            phase = 100;
            remaining = total =
                static_cast<float>(list.waitSeconds != 0 ? list.waitSeconds : list.pageWaitSeconds * pages + 1);
        } else if (phase == 100 && loaded == 100) {
            target = 100, phase = -1;
        } else if (phase > 0) {
            remaining -= Service<Clock>().unscaledDelta;
            shown = std::min((total - remaining) * 100 / total, 100.0f);
            if (shown == 100) phase = -1;
        }
    }
    void Follow(const AdPlacementList& list, const AdPlacementList::Progress& progress) {
        const int asked = progress.heldBack + list.PageSize();
        const float next = progress.count > 0
                               ? std::min(99.0f, static_cast<float>(asked * 100) / static_cast<float>(progress.count))
                               : 99;
        if (next > phase && phase <= shown) subTarget = next;
        if (phase != progress.share * 100) phase = target = progress.share * 100;
    }
    void Approach() {
        const float last = shown, seconds = Service<Clock>().unscaledDelta;
        if (target < subTarget && subTarget > shown) shown = std::min(subTarget, shown + 5 * seconds);
        else if (target > shown) shown = std::min(target, shown + 100 * seconds);
        if (shown != last) Call(onProgress, shown);
    }
    bool End(bool success) {
        RemoteConfig::TellStep(RemoteConfig::Step::Asked, request.triggerName, success);
        const auto tell = [onWaited = onWaited, success] {
            AdService::SetStartupShowEnabled(true);
            Call(onWaited, success);
        };
        if (success) PerFrameCallbacker::AddTimer({}, tell, false, 0.1f);
        else tell();
        return false;
    }

    const AdRequest request;
    const std::function<void(float)> onProgress;
    const std::function<void(bool)> onWaited;
    float phase = 0, total = 0, remaining = 0;   // seconds
    float shown = 0, target = 0, subTarget = 0;  // percent
};
}

void RemoteConfig::StartWaiting(const AdRequest& request, std::function<void(float)> onProgress,
                                std::function<void(bool)> onWaited) {
    AdPlacementList* list = ListOf(request.triggerName);
    if (!list) {
        Call(onWaited, false);
        return;
    }
    AdService::SetStartupShowEnabled(false);
    list->Start(true, false);
    const auto routine = std::make_shared<AdWaitRoutine>(request, std::move(onProgress), std::move(onWaited));
    static int number = 0;
    PerFrameCallbacker::StartTask(PerFrameCallbacker::get_Instance(), fmt::format("ad_wait_{}", ++number),
                                  [routine] { return routine->Step(); });
}

// Without waiting.
bool RemoteConfig::TryShowAd(const std::string& name, const std::string& reason, AdPlacementList::Callback callback) {
    if (get_AdsRemoved()) return false;
    ReportOpportunity(name, reason);
    if (!SyncTrigger(name, true)) return false;
    ShowTrigger(name, reason, std::move(callback));
    return true;
}

void RemoteConfig::ShowAdIfReady(const std::string& name, const std::string& reason, AdPlacementList::Callback callback,
                                 bool checkRemoved) {
    const bool may = !checkRemoved || !get_AdsRemoved();
    if (may) ReportOpportunity(name, reason);
    const bool isReady = may && SyncTrigger(name, true);
    if (may) TellStep(Step::Shown, name, isReady);
    if (isReady) ShowTrigger(name, reason, std::move(callback));
    else Call(callback, static_cast<AdPlacement*>(nullptr), false);
}

void RemoteConfig::ShowOrStart(const std::string& name) {
    if (get_AdsRemoved()) return;
    if (CanShowTrigger(name, 0)) ShowTrigger(name, "", {});
    else StartTrigger(name, false, false);
}
