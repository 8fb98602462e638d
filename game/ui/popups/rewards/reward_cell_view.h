#pragma once

#include "game/ui/popups/rewards/reward_cells.h"
#include "game/ui/shows.h"

// What a player can do with the cell of a reward, on any screen.
class RewardCellView : public Component {
public:
    void OnInfoClick();         // a tap tells what it is
    void FlyHome(float delay);  // to its counter, if there is one

private:
    const RewardCell* Shown() const;  // null when the list above has something else
};

void FlyHome(GameObject& cells);  // all that can be seen below, one after the other
