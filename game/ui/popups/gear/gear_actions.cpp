#include "game/ui/popups/gear/gear_actions.h"
#include "engine/scene/scene.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/data/tables/number_text.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/equip_panel.h"
#include "game/ui/popups/gear/inventory_view.h"
#include "game/ui/popups/gear/list_panel.h"
#include "game/ui/popups/gear/names.h"
#include "game/ui/popups/gear/raised_gear.h"

void ShowStatChangeToasts(const EquipData::Changes& changes) {
    constexpr Color better{0xA5, 0xE0, 0x86}, worse{0xFF, 0x9C, 0x8F};
    float height = 0;
    for (const auto& [type, change] : changes) {
        if (change == 0) continue;
        const std::string name = Localization::Get(fmt::format("gear_value_{}", static_cast<int>(type)));
        const std::string message = Localization::Fill(Texts::valueChange, name, BonusText(NumberText(change)));
        PanelManager::ShowToast(message, Toast::Quiet, height += 50).color = change > 0 ? better : worse;
    }
}

// Beside the hero, when he can be seen.
static void ShowChanges(const EquipData::Changes& changes) {
    const auto bag = Scene::Find<InventoryView>();
    if (!bag || !bag->IsActive()) ShowStatChangeToasts(changes);
}

static void TakeOff(EquipItem& piece) {
    SoundManager::PlaySound(Sounds::equip);
    ShowChanges(EquipData::Unequip(piece));
    BasePanel::CloseTop();
}

static void Replace(EquipItem& piece) {
    ListPanel::Open(piece.data->slot);
    BasePanel::CloseTop();
}

static void Wear(EquipItem& piece) {
    SoundManager::PlaySound(Sounds::equip);
    ShowChanges(EquipData::Equip(piece, true));
    TellAboveGear(Texts::worn);
    BasePanel::CloseTop();
}

void OpenGear(EquipItem& piece) {
    const auto does = [&](void (*action)(EquipItem&)) { return [=, item = Ref(piece)] { action(*item); }; };
    auto& panel = PanelManager::PushPanel<EquipPanel>(PanelId::GearDetail);
    if (piece.equipped) panel.Build(EquipPanel::Worn, piece, does(TakeOff), does(Replace));
    else panel.Build(EquipPanel::Unworn, piece, {}, does(Wear));
}

void AutoEquip() {
    const EquipData::Changes changes = EquipData::EquipBest();
    const bool isBetter = std::ranges::any_of(changes, [](const auto& each) { return each.second >= 1; });
    if (!isBetter) return PanelManager::Refuse(Localization::Get(Texts::nothingBetter));
    SoundManager::PlaySound(Sounds::equip);
    ShowStatChangeToasts(changes);
}
