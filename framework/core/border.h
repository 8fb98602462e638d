#pragma once

#include "framework/brindlekit.h"

#include <exception>

namespace Brindlekit {

void Caught(const char* where, const char* mistake);

struct Crossing {  // there is one for each call into the game that hasn't returned yet
    Crossing() { ++count; }
    ~Crossing() { --count; }
    static inline int count = 0;
};

// Around every call into the game: a mistake there costs that call, is reported, and ends nothing else. Returns whether
// there was none.
template <class Call>
bool Border(const char* where, const Call& call) {
    const Crossing crossing;
    try {
        call();
        return true;
    } catch (const std::exception& mistake) {
        Caught(where, mistake.what());
    } catch (...) {
        Caught(where, "unknown");
    }
    return false;
}

// Tell(delegate, &AdManagerDelegate::interstitialDidFailToLoadWithMsg, reason). Nobody there: nobody hears it.
template <class Delegate, class... Parameters, class... Values>
void Tell(const std::weak_ptr<Delegate>& delegate, void (Delegate::*method)(Parameters...), const Values&... values) {
    if (const auto who = delegate.lock()) Border("delegate", [&] { (who.get()->*method)(values...); });
}

}
