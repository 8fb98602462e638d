#pragma once

#include <functional>
#include <vector>

// Functions that are called together, in the order in which they came, and copied with whatever carries them. A Signal
// is for those who may be gone by then.
class Calls {
public:
    void Add(std::function<void()> call) { calls.push_back(std::move(call)); }
    void Clear() { calls.clear(); }
    void Send() const {
        for (const auto& each : std::vector(calls)) each();  // a copy, since they may end whatever carries them
    }

private:
    std::vector<std::function<void()>> calls;
};
