#include "game/core/timed_value_list.h"
#include "engine/base/log.h"

void TimedValueList::Advance(float seconds, const Object* owner) {
    constexpr int most = 100;
    now += seconds;
    int calls = 0;
    for (std::size_t i = 0; i < entries.size() && calls < most;) {
        if (entries[i].due > now) {
            ++i;
            continue;
        }
        const Call call = std::move(entries[i].call);
        entries.erase(entries.begin() + i);
        Guard(owner, "timed call", call);
        ++calls;
    }
}
