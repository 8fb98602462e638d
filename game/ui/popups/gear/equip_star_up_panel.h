#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/gear/gear_slots.h"

// Panel 47: one more star for a piece of the best quality, for coins and equal pieces.
class EquipStarUpPanel : public BasePanel {
public:
    GearTile tile;                     // with its values now and then
    std::vector<ListItemView> pieces;  // pieces that may be used up for it
    GearSlots slots;                   // as many as the star takes
    int slotCount = 0;
    int highestLevel = 0, nextHighestLevel = 0;
    Price price;
    bool isFull = false;
    bool isWorking = false;  // shows what has happened already; nobody can press anything

    void Awake() override;
    void OnEnter() override;
    void Refresh() override;

    void Show(EquipItem& piece);
    void OnTileClicked(int index);
    void DeselectSlot(int slot);
    void OnConfirmClick();  // asks first when he wears one of them, or has raised it
    // The clip calls these.
    void ShowStar();
    void FinishStar();

private:
    void BuildCandidates();
    void AddStar();

    Ref<EquipItem> item;
    Rewards refunds;
};
