#pragma once

#include "game/ui/home_page.h"

// What a tab of the home screen tells of its page.
struct HomeTabButton {
    bool isLocked = false, isOpening = false;
    bool badge = false;      // somebody or something is new
    bool isShaking = false;  // so that nobody overlooks the badge from another page
    bool marker = false;     // something can be had

    void PlayUnlock() { isLocked = isOpening = true; }  // the lock shakes and vanishes; then its clip calls
    void EndUnlock() { isLocked = isOpening = false; }
    void Refresh(HomePage page, bool isElsewhere);
};
