#include "game/ui/popups/gear/equip_item_view.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/names.h"
#include "game/ui/popups/gear/gear_actions.h"
#include "game/ui/popups/gear/list_panel.h"

void EquipItemView::Awake() {
    icon = fmt::format("icons/{}", GearIcon(slot));
    const std::vector<std::string> changes = {Events::equipmentChanged, Events::materialsChanged, Events::coinsChanged,
                                              Events::playerLevelUp};
    Watch(changes, [this] {
        EquipItem* worn = EquipData::GetWorn(slot);
        isEmpty = !worn;
        canImprove = CanImproveWorn(slot);
        tile = worn ? TileOf(*worn) : GearTile();
        tile.isWorn = false;  // goes without saying
    });
}

void EquipItemView::OnClick() {
    if (EquipItem* worn = EquipData::GetWorn(slot)) OpenGear(*worn);
    else ListPanel::Open(slot);
}
