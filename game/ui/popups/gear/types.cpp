#include "game/ui/popups/gear/equip_item_view.h"
#include "game/ui/popups/gear/equip_merge_panel.h"
#include "game/ui/popups/gear/equip_merge_view.h"
#include "game/ui/popups/gear/equip_panel.h"
#include "game/ui/popups/gear/equip_select_panel.h"
#include "game/ui/popups/gear/equip_star_up_panel.h"
#include "game/ui/popups/gear/gear_page.h"
#include "game/ui/popups/gear/inventory_view.h"
#include "game/ui/popups/gear/level_panel.h"
#include "game/ui/popups/gear/list_panel.h"

static void RegisterWornGear(Types& types) {
    types.Add<EquipItemView>()
        .Fields<&EquipItemView::slot, &EquipItemView::tile, &EquipItemView::isEmpty>()
        .Fields<&EquipItemView::canImprove, &EquipItemView::icon>()
        .Methods<&EquipItemView::OnClick>();
    types.Add<GearPage>()
        .Fields<&GearPage::hasBetter, &GearPage::canMerge>()
        .Methods<&GearPage::AutoEquip, &GearPage::Open>();
    types.Add<GearStar>().Fields<&GearStar::isLit>();
    types.Add<GearAction>().Fields<&GearAction::caption>();
    types.Add<EquipPanel, BasePanel>()
        .Fields<&EquipPanel::tile, &EquipPanel::starRow, &EquipPanel::level, &EquipPanel::highestLevel>()
        .Fields<&EquipPanel::coins, &EquipPanel::material, &EquipPanel::die, &EquipPanel::actions>()
        .Fields<&EquipPanel::canChange, &EquipPanel::canLevelUp, &EquipPanel::isHighest>()
        .Fields<&EquipPanel::hasStarButton, &EquipPanel::canAddStar>()
        .Methods<&EquipPanel::Act, &EquipPanel::OnLevelUpPressed, &EquipPanel::OnLevelUpHeld>()
        .Methods<&EquipPanel::OnRerollClick, &EquipPanel::OnLockClick, &EquipPanel::OnStarUpClick>();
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

static void RegisterForge(Types& types) {
    types.Add<EquipMergeView>()
        .Fields<&EquipMergeView::pieces, &EquipMergeView::slots, &EquipMergeView::filled>()
        .Fields<&EquipMergeView::canMergeAll, &EquipMergeView::isWorking, &EquipMergeView::made>()
        .Methods<&EquipMergeView::OnTileClicked, &EquipMergeView::Deselect, &EquipMergeView::AutoFill>()
        .Methods<&EquipMergeView::OnMergeClick, &EquipMergeView::OnMergeAllClick, &EquipMergeView::OnCloseClick>()
        .Methods<&EquipMergeView::PlayMergeSound, &EquipMergeView::FinishMerge>();
    types.Add<MergeSetItem>().Fields<&MergeSetItem::tiles, &MergeSetItem::preview, &MergeSetItem::isTicked>();
    types.Add<MergeResultItem>().Fields<&MergeResultItem::kept, &MergeResultItem::merged>();
    types.Add<EquipMergePanel>()
        .Fields<&EquipMergePanel::sets, &EquipMergePanel::results>()
        .Fields<&EquipMergePanel::ticked, &EquipMergePanel::isDone>()
        .Methods<&EquipMergePanel::OnToggle, &EquipMergePanel::MergeSelected>()
        .Methods<&EquipMergePanel::ShowResults, &EquipMergePanel::Close>();
    types.Add<EquipSelectPanel>()
        .Fields<&EquipSelectPanel::pieces, &EquipSelectPanel::chosen, &EquipSelectPanel::gain>()
        .Fields<&EquipSelectPanel::quality, &EquipSelectPanel::isWorking>()
        .Methods<&EquipSelectPanel::OnTileClicked, &EquipSelectPanel::ChooseMore, &EquipSelectPanel::Confirm>()
        .Methods<&EquipSelectPanel::ShowResult, &EquipSelectPanel::OnCloseClick>();
    types.Add<EquipStarUpPanel, BasePanel>()
        .Fields<&EquipStarUpPanel::tile, &EquipStarUpPanel::pieces, &EquipStarUpPanel::slots>()
        .Fields<&EquipStarUpPanel::slotCount, &EquipStarUpPanel::highestLevel, &EquipStarUpPanel::nextHighestLevel>()
        .Fields<&EquipStarUpPanel::price, &EquipStarUpPanel::isFull, &EquipStarUpPanel::isWorking>()
        .Methods<&EquipStarUpPanel::OnTileClicked, &EquipStarUpPanel::DeselectSlot, &EquipStarUpPanel::OnConfirmClick>()
        .Methods<&EquipStarUpPanel::ShowStar, &EquipStarUpPanel::FinishStar>();
    types.Add<LevelPanel, BasePanel>()
        .Fields<&LevelPanel::pieces, &LevelPanel::whyNone, &LevelPanel::hasChosen, &LevelPanel::tile>()
        .Fields<&LevelPanel::fullPrice, &LevelPanel::price, &LevelPanel::isSale, &LevelPanel::isWorking>()
        .Methods<&LevelPanel::OnTileClicked, &LevelPanel::ConfirmUpgrade>()
        .Methods<&LevelPanel::ShowTier, &LevelPanel::FinishUpgrade>();
}

void RegisterGearPanels(Types& types) {
    types.Add<GearTile, RewardCell>().Fields<&GearTile::stars, &GearTile::isWorn, &GearTile::isLocked>();
    types.Add<ListItemView, GearTile>()
        .Fields<&ListItemView::isSelected, &ListItemView::isMarked>()
        .Fields<&ListItemView::hasCheck, &ListItemView::isPale, &ListItemView::canPress>();
    RegisterWornGear(types);
    RegisterBag(types);
    RegisterForge(types);
}
