#pragma once

#include "game/ui/popups/gear/gear_tile.h"
#include "game/ui/shows.h"

// One of the hero's six slots: what he wears there, and whether it can be improved right now. A tap opens the piece, or
// the list of those that fit. prefabs/ui/gear/worn_gear.json has all six.
class EquipItemView : public Screen {
public:
    EquipSlot slot = EquipSlot::Lantern;
    GearTile tile;
    bool isEmpty = true;
    bool canImprove = false;
    std::string icon;  // of the empty slot

    void Awake() override;
    void OnClick();
};
