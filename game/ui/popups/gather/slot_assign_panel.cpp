#include "game/ui/popups/gather/slot_assign_panel.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gathering.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/reward_cells.h"

#include <algorithm>

void SlotAssignPanel::OnEnter() {
    chosen = -1;
    Build();
    BasePanel::OnEnter();
}

void SlotAssignPanel::Build() {
    cells.clear();
    for (const auto& [id, row] : DataTable<HeroRow>::get_Rows()) {
        const bool isLocked = !GameDataManager::HasIdInList(id), isBusy = Gathering::IsOut(id);
        cells.push_back({id, row.sortOrder, HeroPicture(id), HeroName(id), isLocked, isBusy, !isLocked && !isBusy});
    }
    std::ranges::sort(cells, {}, &SlotAssignCell::sortOrder);
}

void SlotAssignPanel::Choose(int cell) {
    const SlotAssignCell& wanted = cells.at(cell);
    if (wanted.isLocked) return GameDataManager::OpenRecordPanel(wanted.hero, [this] { Build(); });
    if (wanted.canGo) chosen = cell;
}

void SlotAssignPanel::Confirm() {
    if (chosen < 0) return;
    if (Gathering::Send(slotId, cells.at(chosen).hero)) CloseTop();
}
