#pragma once

#include "engine/base/signal.h"
#include "game/save/saved_value.h"

// Whether the player has agreed that the game talks to servers. Until then all their addresses count as empty; where there
// are none, nobody asks him.
class Consent {
public:
    static bool IsGiven() { return Service<Consent>().given; }
    static void Give() {
        Consent& consent = Service<Consent>();
        if (consent.given) return;
        consent.given = true;
        consent.onAgreed.Send();
    }

    Signal<> onAgreed;

private:
    SavedValue<bool> given{"agreed"};
};
