#pragma once

#include <functional>
#include <vector>

class Object;

// Calls that wait on a clock of their own, so that whoever owns it can slow them, stop them or drop them all.
class TimedValueList {
public:
    using Call = std::function<void()>;

    void Add(Call call, float delay) { entries.push_back({now + delay, std::move(call)}); }
    void Clear() { entries.clear(); }
    bool RemoveByTime(double due) {  // exactly then, on the list's own clock; false when there was none
        return std::erase_if(entries, [due](const Entry& each) { return each.due == due; }) > 0;
    }
    // Runs what is due, in the order in which it was added; also what the calls add, unless that would never end.
    void Advance(float seconds, const Object* owner);

private:
    struct Entry {
        double due;
        Call call;
    };
    std::vector<Entry> entries;
    double now = 0;
};
