#pragma once

#include "engine/base/value.h"

// A number that changes during a run, and what it is worked out from, to which it can go back.
template <class T>
struct ResettableValue {
    T current{};
    T baseValue{};

    void Reset() { current = baseValue; }
};
template <class T>
void Read(const Value& from, ResettableValue<T>& to, const Place& at) {
    Read(from, to.baseValue, at);
    to.Reset();
}
