#pragma once

#include "game/ui/base_panel.h"
#include "game/ui/popups/gear/gear_tile.h"
#include "game/ui/popups/gear/sliding_sheet.h"

// The bag: all gear, and on its other page all items.
class InventoryView : public SlidingSheet {
public:
    int page = 0;
    std::vector<ListItemView> pieces;
    std::vector<RewardCell> items;

    void Awake() override;
    void OnTileClicked(int piece);
    void OnItemClicked(int item);
};

// Panel 43: an item out of the bag.
class ItemDetailPanel : public BasePanel {
public:
    RewardCell cell;

    void Show(int item, int count);
};
