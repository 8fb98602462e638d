#pragma once

#include "game/ui/home_page.h"
#include "game/ui/shows.h"

// Where the player is between two runs: five pages side by side, the tabs that lead to them, and what he has.
class HomeScreen : public Screen {
public:
    int page = static_cast<int>(HomePage::Battle);
    bool barsHidden = false;  // while a full view wants their place

    void Awake() override;

private:
    int fullViews = 0;  // one may open another
};
