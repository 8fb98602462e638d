#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/gear/gear_tile.h"

// Panel 65: a piece of the best quality rises a tier for gems.
class LevelPanel : public BasePanel {
public:
    std::vector<ListItemView> pieces;
    std::string whyNone;  // text key
    bool hasChosen = false;
    GearTile tile;  // the chosen one, with its values now and then
    Price fullPrice, price;
    bool isSale = false;
    bool isWorking = false;  // shows what has happened already; nobody can press anything

    void Awake() override;
    void OnEnter() override;
    void Refresh() override;

    void OnTileClicked(int index);
    void ConfirmUpgrade();
    // The clip calls these.
    void ShowTier();
    void FinishUpgrade();

private:
    void Rebuild();
    void Upgrade(std::int64_t asked);  // for that price, or he is asked again

    Ref<EquipItem> chosen;
};
