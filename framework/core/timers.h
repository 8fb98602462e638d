#pragma once

#include <functional>
#include <vector>

namespace Brindlekit {

// Calls that come later. Their time passes in Frame alone.
class Timers {
public:
    int After(double seconds, std::function<void()> call) { return Add(seconds, 0, std::move(call)); }  // 0: next Frame
    int Every(double seconds, std::function<void()> call) {  // after a long sleep only once
        return Add(seconds, seconds, std::move(call));
    }
    void Cancel(int id);
    void Clear() { all.clear(); }

    void Pass(double seconds);

private:
    struct Timer {
        int id;
        double due, interval;  // 0: only once
        std::function<void()> call;
    };
    int Add(double seconds, double interval, std::function<void()> call);

    std::vector<Timer> all;
    double time = 0;
    int lastId = 0;
};

}
