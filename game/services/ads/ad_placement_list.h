#pragma once

#include "game/services/ads/ad_placement.h"

#include <algorithm>
#include <functional>
#include <vector>

// Places that stand in for each other: whoever wants an ad asks the list, which shows one that is loaded.
struct AdPlacementList {
    using Callback = std::function<void(AdPlacement* placement, bool success)>;  // null: there was nothing to show

    // Of the configuration.
    int id = 0;
    int mode = 0;  // 0 off, 1 in order, 2 all take turns, 3 those of a page take turns
    int waitSeconds = 0;
    int pageSize = 1;
    int pageWaitSeconds = 0;  // before the next page is loaded; 0: until this one is done
    bool evaluateOnLoad = false, evaluateAfterShow = false, evaluateAfterResult = false;
    bool pageLimitAll = false;
    std::vector<int> placementIds;

    // Now.
    std::vector<AdPlacement*> placements;  // as configured; one can come twice
    int shows = 0;                         // saved: whose turn it is
    bool busy = false;
    Callback pendingCallback;
    std::string reportTag, extra;  // of the last show: its occasion, and why

    AdPlacement* PickNext(int pageCount, bool limitAll) const;  // 0 pages: all of them
    bool AdvanceCursor(int& cursor) const;
    bool CanShow(int pageCount, bool limitAll) const { return mode != 0 && PickNext(pageCount, limitAll); }
    AdPlacement* TryShow(Callback callback = {});
    bool IsGoneWhenBought() const { return !placements.empty() && placements.front()->IsGoneWhenBought(); }
    int GetCount() const { return static_cast<int>(placements.size()); }
    // Whatever a server says, each walk comes to its end.
    int PageSize() const { return std::clamp(pageSize, 1, std::max(GetCount(), 1)); }
    int GetPageCount() const { return pageSize == 0 ? 0 : (GetCount() + PageSize() - 1) / PageSize(); }

    void SetId(int newId);
    void Start(bool force, bool restart);  // loads page by page, unless there is an ad already
    void Stop();
    struct Progress {
        float share = 1;  // of the places that have been asked, 0 to 1
        int heldBack = 0, count = 0, pages = 0;
    };
    Progress GetProgress() const;

private:
    std::string saveKey() const;
    int IndexAt(int start, int offset) const;

    // The preload routine: it looks four times a second.
    void StartPreload(bool force);
    bool StepPreload();
    bool LoadNextPage();
    bool IsBusyLoading() const;
    struct Preload {
        bool runs = false, waitForLoads = false, limitAll = false;
        int cursor = 0, pages = 1;
        float countdown = 0, untilNextLook = 0;  // seconds
        std::vector<int> loaded = {};            // indices
        bool wasEmpty = false;                   // the page that was loaded last
    } preload;
};
