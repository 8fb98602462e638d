#include "game/ui/popups/gear/equip_item_view.h"

void RegisterGearPanels(Types& types) {
    types.Add<GearTile, RewardCell>().Fields<&GearTile::stars, &GearTile::isWorn, &GearTile::isLocked>();
    types.Add<ListItemView, GearTile>()
        .Fields<&ListItemView::isSelected, &ListItemView::isMarked>()
        .Fields<&ListItemView::hasCheck, &ListItemView::isPale, &ListItemView::canPress>();
    types.Add<EquipItemView>()
        .Fields<&EquipItemView::slot, &EquipItemView::tile, &EquipItemView::isEmpty>()
        .Fields<&EquipItemView::canImprove, &EquipItemView::icon>()
        .Methods<&EquipItemView::OnClick>();
}
