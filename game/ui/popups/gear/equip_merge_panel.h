#pragma once

#include "game/ui/popups/gear/gear_tile.h"
#include "game/ui/shows.h"

// Three equal pieces, and what they would become.
struct MergeSetItem {
    EquipData::Items pieces;
    std::vector<GearTile> tiles;  // the first one lives on
    GearTile preview;
    bool isTicked = true;  // by itself, when it is harmless
};

struct MergeResultItem {
    GearTile kept, merged;
};

// "Merge all", above the merge view: every whole set, and once they are merged, what has come of them.
class EquipMergePanel : public Screen {
public:
    std::vector<MergeSetItem> sets;
    std::vector<MergeResultItem> results;
    int ticked = 0;
    bool isDone = false;

    void OnEnable() override;
    void Refresh() override;

    void OnToggle(int set);
    void MergeSelected();
    void ShowResults();  // the clip calls it, once the list has folded up
    void Close();

private:
    void Merge(const std::vector<EquipData::Items>& chosen);

    Rewards refunds;
};
