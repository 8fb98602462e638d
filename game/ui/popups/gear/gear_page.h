#pragma once

#include "game/ui/shows.h"

// The buttons below the hero's gear. Its views lie over the page: prefabs/ui/gear/views.json, its last child.
class GearPage : public Screen {
public:
    bool hasBetter = false;
    bool canMerge = false;

    void Awake() override;
    void AutoEquip();
    void Open(const std::string& view);
    static bool CloseView();  // the topmost, as its own button does; false when none is open
};
