#pragma once

#include "game/ui/home_page.h"

// What a tab of the home screen tells of its page.
struct HomeTabButton {
    bool isLocked = false, isOpening = false;
    bool badge = false;      // somebody is new, and while the player is elsewhere,
    bool isShaking = false;  // nobody overlooks it
    bool marker = false;     // something can be had

    void PlayUnlock() { isLocked = isOpening = true; }  // the lock shakes and vanishes; then its clip calls
    void EndUnlock() { isLocked = isOpening = false; }
    void Refresh(HomePage page, bool isElsewhere);
};
