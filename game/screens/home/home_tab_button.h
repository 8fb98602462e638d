#pragma once

#include "game/ui/home_page.h"

// What a tab of the home screen tells of its page.
struct HomeTabButton {
    bool isLocked = false, isOpening = false;
    bool marker = false;     // something is new, or can be had
    bool isShaking = false;  // so that nobody overlooks it from another page

    void PlayUnlock() { isLocked = isOpening = true; }  // the lock shakes and vanishes; then its clip calls
    void EndUnlock() { isLocked = isOpening = false; }
    void Refresh(HomePage page, bool isElsewhere);
};
