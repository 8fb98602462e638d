#pragma once

#include "engine/base/signal.h"

#include <cstdint>

// How far an update is, for whoever started it: ResourceVersion::StartUpdate(std::make_shared<UpdateState>(...)).
class UpdateState {
public:
    enum Status { Created = -10, Listing = -3, Found = -2, Progressing = -1 };

    explicit UpdateState(std::function<void()> handler = {}, int tag = 0) : tag(tag) {
        if (handler) changed.Add({}, std::move(handler));
    }

    void SetStatus(int value);  // an end is told once, and nothing after it
    void Notify(bool force) {
        if (force || !finished) changed.Send();
    }
    bool IsDone() const { return status >= 0; }

    Signal<> changed;
    int status = Created;                              // from 0 on a ResourceVersion::Result
    bool finished = false;                             // whoever sets it hears no more
    float progress = 0;                                // 0 to 1
    std::int64_t downloadedBytes = 0, totalBytes = 0;  // of the package on its way
    int currentPart = 0, partCount = 0;
    bool paused = false;  // before the first download
    const int tag;        // the caller's own
};
