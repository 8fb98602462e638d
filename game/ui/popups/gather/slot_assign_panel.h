#pragma once

#include "game/ui/base_panel.h"

struct SlotAssignCell {
    int hero = 0, sortOrder = 0;
    std::string picture = {}, name = {};
    bool isLocked = false, isBusy = false;
    bool canGo = false;
};

// Panel 55: which hero goes to a place to gather.
class SlotAssignPanel : public BasePanel {
public:
    int slotId = 1;   // the place
    int chosen = -1;  // of the cells; below 0: nobody
    std::vector<SlotAssignCell> cells;

    void Choose(int cell);  // a locked one may be for sale
    void Confirm();

    void OnEnter() override;

private:
    void Build();
};
