#pragma once

#include "game/progress/gear/equip_purchases.h"
#include "game/ui/popups/gear/gear_slots.h"
#include "game/ui/shows.h"

// The merge view: three equal pieces become one of the next quality. The first one lives on in it, the other two are used
// up. prefabs/ui/gear/merge_view.json is a view of the hero page; switched on, it starts anew.
class EquipMergeView : public Screen {
public:
    std::vector<ListItemView> pieces;  // all that are unlocked
    GearSlots slots;                   // three
    int filled = 0;                    // of the slots
    bool canMergeAll = false;
    bool isWorking = false;  // shows what has happened already; nobody can press anything
    GearTile made;

    void Awake() override;
    void OnEnable() override;
    void Refresh() override;
    void Update() override;

    void Reset();
    void OnTileClicked(int index);  // shows the piece, from where the player can take it
    void Select(int index);         // puts it into the first free slot
    void Deselect(int slot);        // without the first one, none of them stays
    void AutoFill();                // with what he has put least into
    void OnMergeClick();            // asks first when dice are lost
    // The clip calls these.
    void PlayMergeSound();
    void FinishMerge();
    void OnMergeAllClick();
    void OnCloseClick();

private:
    void RefreshBag();
    EquipData::Items Chosen() const;
    void Merge();

    bool hasSets = false;
    Merged merged;
};
