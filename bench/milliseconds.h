#pragma once

#include <ctime>

inline double Milliseconds(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// What a call takes: the time that passes, or with another clock the work of a thread or of all.
template <class Call>
double MillisecondsOf(const Call& call, clockid_t clock = CLOCK_MONOTONIC) {
    const double start = Milliseconds(clock);
    call();
    return Milliseconds(clock) - start;
}
