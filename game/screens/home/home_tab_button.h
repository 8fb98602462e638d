#pragma once

#include "game/ui/home_page.h"

// What a tab of the home screen tells of its page.
struct HomeTabButton {
    bool isLocked = false;   // or the player has yet to see that it is open
    bool isOpening = false;  // while he watches
    bool marker = false;     // something is new, or can be had
    bool isShaking = false;  // so that nobody overlooks it from another page

    void Refresh(int page, bool isElsewhere);  // a HomePage; the player looks at another one
};
