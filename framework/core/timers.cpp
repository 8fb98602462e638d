#include "framework/core/timers.h"
#include "framework/core/border.h"

#include <algorithm>
#include <cmath>

namespace Brindlekit {

int Timers::Add(double seconds, double interval, std::function<void()> call) {
    all.push_back({++lastId, time + seconds, interval, std::move(call)});
    return lastId;
}

void Timers::Cancel(int id) {
    std::erase_if(all, [id](const Timer& each) { return each.id == id; });
}

void Timers::Pass(double seconds) {
    time += seconds;
    const int newest = lastId;  // what is added from now on waits for the next Frame
    const auto comesFirst = [&](const Timer& one, const Timer& other) {
        const bool isDue = one.id <= newest, isOtherDue = other.id <= newest;
        return isDue != isOtherDue ? isDue : one.due < other.due;
    };
    while (true) {
        const auto next = std::ranges::min_element(all, comesFirst);
        if (next == all.end() || next->id > newest || next->due > time) return;
        const auto call = next->call;
        if (next->interval > 0) next->due += next->interval * (1 + std::floor((time - next->due) / next->interval));
        else all.erase(next);
        Border("timer", call);
    }
}

}
