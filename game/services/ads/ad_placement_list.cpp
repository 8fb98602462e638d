#include "game/services/ads/ad_placement_list.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/services/ads/remote_config.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

std::string AdPlacementList::saveKey() const { return fmt::format("ad_list_{}", id); }

void AdPlacementList::SetId(int newId) {
    id = newId;
    shows = SaveStore::TryLoad<int>(saveKey()).value_or(0);
}

int AdPlacementList::IndexAt(int start, int offset) const {
    const int length = std::min(GetCount() - start, PageSize());
    if (mode == 2) return (shows * PageSize() + start + offset) % GetCount();
    if (mode == 3) return start + (shows + offset) % length;
    return start + offset;
}

AdPlacement* AdPlacementList::PickNext(int pageCount, bool limitAll) const {
    if (mode == 0) return nullptr;
    std::set<const AdPlacement*> reached, tooFar;  // by the pages that count
    for (int i = 0; pageCount >= 1 && i < GetCount(); ++i) {
        if (!placements[i]->pageLimited && !limitAll) continue;
        (i < pageCount * PageSize() ? reached : tooFar).insert(placements[i]);
    }
    for (int start = 0; start < GetCount(); start += PageSize())
        for (int offset = 0; offset < std::min(GetCount() - start, PageSize()); ++offset) {
            AdPlacement* each = placements[IndexAt(start, offset)];
            if (each->HasFreshAd() && (!tooFar.contains(each) || reached.contains(each))) return each;
        }
    return nullptr;
}

bool AdPlacementList::AdvanceCursor(int& cursor) const {
    if (cursor >= GetCount()) return false;
    cursor = std::min(GetCount(), cursor + PageSize());
    return true;
}

AdPlacement* AdPlacementList::TryShow(Callback callback) {
    AdPlacement* next = PickNext(0, false);
    if (!busy && next) {
        pendingCallback = std::move(callback);
        RemoteConfig::AddShowing(*next);
        busy = true;
        if (next->TryShow()) SaveStore::Save(saveKey(), ++shows);
        else next = nullptr;  // and the callback knows
    } else {
        if (callback) callback(nullptr, false);
        next = nullptr;
    }
    if (evaluateAfterShow) Start(false, false);
    return next;
}

// Loading.
void AdPlacementList::Start(bool force, bool restart) {
    if (mode == 0 || !RemoteConfig::MayStart(*this)) return;
    for (AdPlacement* each : placements) each->SyncReadyState(false);
    if (PickNext(1, !force && pageLimitAll)) return;
    if (force || restart) Stop();
    if (!preload.runs) StartPreload(force);
}

void AdPlacementList::Stop() {
    if (preload.runs) LogNote(fmt::format("ads: list {} stops loading", id));
    preload = {};
}

AdPlacementList::Progress AdPlacementList::GetProgress() const {
    const int heldBack = std::max(0, preload.cursor - PageSize()), count = GetCount();
    const float asked = static_cast<float>(preload.runs ? heldBack : count);
    return {.share = count == 0 ? 1 : asked / static_cast<float>(count),
            .heldBack = heldBack,
            .count = count,
            .pages = (preload.cursor + PageSize() - 1) / PageSize()};
}

void AdPlacementList::StartPreload(bool force) {
    const bool limits = pageLimitAll && !force;
    preload = {.runs = true, .waitForLoads = limits || pageWaitSeconds == 0, .limitAll = limits};
    const std::string name = fmt::format("ad_list_{}", id);
    PerFrameCallbacker::StartTask(PerFrameCallbacker::get_Instance(), name, [list = id] {
        AdPlacementList* self = RemoteConfig::Get(list);
        return self && self->StepPreload();
    });
}

bool AdPlacementList::IsBusyLoading() const {
    return std::ranges::any_of(preload.loaded, [&](int i) { return placements[i]->id != 0 && placements[i]->loading; });
}

bool AdPlacementList::LoadNextPage() {
    const int start = preload.cursor;
    if (!AdvanceCursor(preload.cursor)) return false;
    preload.countdown = static_cast<float>(pageWaitSeconds);
    preload.wasEmpty = true;
    for (int offset = 0; offset < preload.cursor - start; ++offset) {
        const int index = IndexAt(start, offset);
        AdPlacement& each = *placements[index];
        preload.loaded.push_back(index);
        if (each.id == 0) continue;
        preload.wasEmpty = false;
        if (!Guard(nullptr, "ad", [&] { each.RequestLoad(true); }))
            RemoteConfig::MarkLoadFinished(each.adUnitId, false, false);
    }
    return true;
}

// Returns whether it goes on.
bool AdPlacementList::StepPreload() {
    static constexpr float step = 0.25f;
    if (!preload.runs) return false;
    preload.untilNextLook -= Service<Clock>().unscaledDelta;
    if (preload.untilNextLook > 0) return true;
    while (true) {
        if (PickNext(preload.pages, preload.limitAll)) break;
        const bool isBusy = IsBusyLoading();
        bool loads = preload.cursor == 0 || !isBusy;
        if (!loads && !preload.waitForLoads)
            loads = preload.countdown <= step - 0.1f || (preload.countdown -= step) <= 0;
        if (loads) {
            if (preload.cursor > 0 && PickNext(++preload.pages, preload.limitAll)) break;
            if (!LoadNextPage()) break;
        }
        if (!std::exchange(preload.wasEmpty, false) || (isBusy && !preload.waitForLoads)) {
            preload.untilNextLook = step;
            return true;
        }
        preload.countdown = 0;  // nothing could be loaded there: on to the next page at once
    }
    Stop();
    return false;
}
