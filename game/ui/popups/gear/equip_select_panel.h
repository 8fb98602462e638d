#pragma once

#include "game/ui/popups/gear/gear_tile.h"
#include "game/ui/shows.h"

// Take apart: all gear that is not locked, to tick, and what it gives at least. prefabs/ui/gear/take_apart.json is a view
// of the hero page; switched on, it starts anew.
class EquipSelectPanel : public Screen {
public:
    std::vector<ListItemView> pieces;
    int chosen = 0;
    std::vector<RewardCell> gain;
    std::string quality;     // the next button ticks all up to this one
    bool isWorking = false;  // shows what has happened already; nobody can press anything

    void Awake() override;
    void OnEnable() override;

    void OnTileClicked(int index);
    void ChooseMore();
    void Confirm();     // asks first when something precious is among them
    void ShowResult();  // the clip calls it
    void OnCloseClick();

private:
    void Build();
    void Count();
    EquipData::Items Chosen() const;
    void TakeApart();

    int nextQuality = 1;
    Rewards result;
};
