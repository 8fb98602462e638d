#include "game/ui/popups/gear/list_panel.h"
#include "engine/scene/scene.h"
#include "engine/ui/controls.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/data/tables/number_text.h"
#include "game/framework/event_bus.h"
#include "game/progress/names.h"
#include "game/ui/names.h"
#include "game/ui/popups/gear/gear_actions.h"
#include "game/ui/popups/gear/names.h"

void ListPanel::Awake() {
    Watch({Events::equipmentChanged}, [this] { Fill(); });
}

void ListPanel::Open(EquipSlot slot) {
    EventBus::Send(Events::covered);
    if (const auto list = Scene::Find<ListPanel>()) list->Build(slot);
}

void ListPanel::Build(EquipSlot newSlot) {
    slot = newSlot;
    selected = nullptr;
    Fill();
    gameObject.SetActive(true);
    SlideTo(true);  // it may be on its way down
    gameObject.GetInChildren<ScrollView>()->SetOffset({0, 0});
}

void ListPanel::Fill() {
    slotName = Localization::Get(fmt::format("slot_{}", static_cast<int>(slot)));
    EquipItem* now = EquipData::GetWorn(slot);
    hasWorn = now;
    worn = now ? CardOf(*now) : GearTile();
    hasChosen = bool(selected) && selected.Get() != now;
    chosen = hasChosen ? CardOf(*selected) : GearTile();
    if (const int change = hasWorn && hasChosen ? selected->value - now->value : 0)
        chosen.stats[0].value =
            Localization::Fill(change > 0 ? Texts::gain : Texts::loss, selected->value, BonusText(NumberText(change)));
    pieces = ListViews(EquipData::ListItems({.slot = slot}), ListItemView::Mode::Wear);
    for (ListItemView& each : pieces) each.SetSelected(hasChosen && each.piece == selected);
}

void ListPanel::OnTileClicked(int index) {
    selected = pieces.at(index).piece;
    Fill();
}

void ListPanel::OnConfirm() {
    if (!selected) return;
    SoundManager::PlaySound(Sounds::equip);
    ShowStatChangeToasts(EquipData::Equip(*selected, true));
    Close();
}
