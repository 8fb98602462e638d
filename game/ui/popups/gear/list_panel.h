#pragma once

#include "game/ui/popups/gear/gear_tile.h"
#include "game/ui/popups/gear/sliding_sheet.h"

// All pieces for one slot. The one that the player taps stands beside the worn one, and he can put it on.
class ListPanel : public SlidingSheet {
public:
    EquipSlot slot = EquipSlot::Lantern;
    std::string slotName;
    bool hasWorn = false, hasChosen = false;
    GearTile worn, chosen;
    std::vector<ListItemView> pieces;

    void Awake() override;
    static void Open(EquipSlot slot);  // on the page that has one
    void Build(EquipSlot newSlot);
    void OnTileClicked(int index);
    void OnConfirm();

private:
    void Fill();

    Ref<EquipItem> selected;
};
