#pragma once

#include "game/ui/shows.h"

#include <set>

// What the home screen shows by itself: whatever waits for the player, one after the other. Each time no panel is open
// any more, it looks for the next.
class StartupChain : public Component {
public:
    bool TryShowNextPopup();  // false when nothing waits

    void Start() override;
    void Update() override;

private:
    void Open(std::size_t step, int about, const std::function<void()>& open);

    std::set<std::pair<std::size_t, int>> shown;  // in this visit: nobody is asked twice
    bool isComing = false;                        // one will open in a moment
    bool wasCovered = false;
    bool hasPointed = false;  // since the battle page was last covered or left
};
