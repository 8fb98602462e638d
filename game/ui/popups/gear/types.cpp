#include "game/ui/popups/gear/equip_item_view.h"
#include "game/ui/popups/gear/equip_panel.h"
#include "game/ui/popups/gear/gear_page.h"
#include "game/ui/popups/gear/inventory_view.h"
#include "game/ui/popups/gear/list_panel.h"

static void RegisterWornGear(Types& types) {
    types.Add<EquipItemView>()
        .Fields<&EquipItemView::slot, &EquipItemView::tile, &EquipItemView::isEmpty>()
        .Fields<&EquipItemView::canImprove, &EquipItemView::icon>()
        .Methods<&EquipItemView::OnClick>();
    types.Add<GearPage>()
        .Fields<&GearPage::hasBetter, &GearPage::mergeSets>()
        .Methods<&GearPage::WearBest, &GearPage::Open>();
    types.Add<GearStar>().Fields<&GearStar::isLit>();
    types.Add<GearAction>().Fields<&GearAction::caption>();
    types.Add<EquipPanel, BasePanel>()
        .Fields<&EquipPanel::tile, &EquipPanel::starRow, &EquipPanel::level, &EquipPanel::highestLevel>()
        .Fields<&EquipPanel::coins, &EquipPanel::material, &EquipPanel::die, &EquipPanel::actions>()
        .Fields<&EquipPanel::canChange, &EquipPanel::canLevelUp, &EquipPanel::isHighest>()
        .Fields<&EquipPanel::hasStarButton, &EquipPanel::canAddStar>()
        .Methods<&EquipPanel::Act, &EquipPanel::OnLevelUpPressed, &EquipPanel::OnLevelUpHeld>()
        .Methods<&EquipPanel::OnRerollClick, &EquipPanel::OnLockClick>();
}

static void RegisterBag(Types& types) {
    types.Add<SlidingSheet>().Methods<&SlidingSheet::Close>();
    types.Add<ListPanel, SlidingSheet>()
        .Fields<&ListPanel::slotName, &ListPanel::hasWorn, &ListPanel::hasChosen>()
        .Fields<&ListPanel::worn, &ListPanel::chosen, &ListPanel::pieces>()
        .Methods<&ListPanel::OnTileClicked, &ListPanel::OnConfirm>();
    types.Add<InventoryView, SlidingSheet>()
        .Fields<&InventoryView::page, &InventoryView::pieces, &InventoryView::items>()
        .Methods<&InventoryView::OnTileClicked, &InventoryView::OnItemClicked>();
    types.Add<ItemDetailPanel, BasePanel>().Fields<&ItemDetailPanel::cell>();
}

void RegisterGearPanels(Types& types) {
    types.Add<GearTile, RewardCell>().Fields<&GearTile::stars, &GearTile::isWorn, &GearTile::isLocked>();
    types.Add<ListItemView, GearTile>()
        .Fields<&ListItemView::isSelected, &ListItemView::isMarked>()
        .Fields<&ListItemView::hasCheck, &ListItemView::isPale, &ListItemView::canPress>();
    RegisterWornGear(types);
    RegisterBag(types);
}
