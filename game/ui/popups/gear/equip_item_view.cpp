#include "game/ui/popups/gear/equip_item_view.h"
#include "game/progress/equip_purchases.h"
#include "game/progress/names.h"

void EquipItemView::Awake() {
    icon = fmt::format("icons/{}", GearIcon(slot));
    const std::vector<std::string> changes = {Events::equipmentChanged, Events::materialsChanged, Events::coinsChanged,
                                              Events::playerLevelUp};
    Watch(changes, [this] {
        EquipItem* worn = EquipData::GetWorn(slot);
        isEmpty = !worn;
        canImprove = worn && (CanBuyLevel(*worn) || CanAddStar(*worn));
        tile = worn ? TileOf(*worn) : GearTile();
    });
}

void EquipItemView::OnClick() {}
