#pragma once

#include "game/progress/gear/equip_data.h"
#include "game/ui/popups/rewards/reward_cells.h"

// The picture of a piece that the player has, on every screen: prefabs/ui/gear/tile.json draws it. Its label is the level.
struct GearTile : RewardCell {
    Ref<EquipItem> piece = {};
    int stars = 0;
    bool isWorn = false, isLocked = false;
};
GearTile TileOf(EquipItem& piece);                         // without name and lines, since there may be hundreds
GearTile CardOf(EquipItem& piece, bool withGain = false);  // with all of that

// A piece in a list from which the player picks: prefabs/ui/gear/tile_list.json. Whoever owns the list lays it out anew
// when gear changes.
struct ListItemView : GearTile {
    enum class Mode { Wear = 1, Merge, Look, Salvage, Feed };
    Mode mode = Mode::Look;
    bool clickable = true;  // may it be picked; before SetSelected
    bool isSelected = false;
    bool isMarked = false;  // by the owner of the list

    // These follow.
    bool hasCheck = false, isPale = false, canPress = true;

    static ListItemView Of(EquipItem& piece, Mode mode, bool clickable = true);
    void SetSelected(bool on);
    bool IsWornOrRaised() const;  // the player is asked before it is used up
};
std::vector<ListItemView> ListViews(const EquipData::Items& pieces, ListItemView::Mode mode);
