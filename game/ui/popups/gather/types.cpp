#include "game/ui/popups/gather/slot_assign_panel.h"
#include "game/ui/popups/gather/timed_slots_panel.h"

void RegisterGatherPanels(Types& types) {
    types.Add<TimedSlotView::Find>().Fields<&TimedSlotView::Find::picture, &TimedSlotView::Find::least>();
    types.Add<TimedSlotView>()
        .Fields<&TimedSlotView::name, &TimedSlotView::state, &TimedSlotView::left, &TimedSlotView::most,
                &TimedSlotView::canSend, &TimedSlotView::duration, &TimedSlotView::secondsLeft>()
        .Fields<&TimedSlotView::progress, &TimedSlotView::tip, &TimedSlotView::hero, &TimedSlotView::bestRoom,
                &TimedSlotView::picture, &TimedSlotView::finds, &TimedSlotView::price>();
    types.Add<TimedSlotsPanel, BasePanel>()
        .Fields<&TimedSlotsPanel::slots>()
        .Methods<&TimedSlotsPanel::OnAssign, &TimedSlotsPanel::OnCollect, &TimedSlotsPanel::OnSkip>();
    types.Add<SlotAssignCell>()
        .Fields<&SlotAssignCell::picture, &SlotAssignCell::name, &SlotAssignCell::isLocked, &SlotAssignCell::isBusy,
                &SlotAssignCell::canGo>();
    types.Add<SlotAssignPanel, BasePanel>()
        .Fields<&SlotAssignPanel::chosen, &SlotAssignPanel::cells>()
        .Methods<&SlotAssignPanel::Choose, &SlotAssignPanel::Confirm>();
}
