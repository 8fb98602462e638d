#include "game/ui/popups/gear/equip_select_panel.h"
#include "engine/motion/animator.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/names.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/names.h"
#include "game/ui/popups/gear/raised_gear.h"
#include "game/ui/widgets/loop_scroll_list.h"

#include <algorithm>

static constexpr int precious = 4;  // from this quality on he is asked

static std::string QualityName(int quality) { return Localization::Get(fmt::format("gear_quality_{}", quality)); }

void EquipSelectPanel::Awake() {
    Watch({Events::equipmentChanged}, [this] {
        if (!isWorking) Build();
    });
}

void EquipSelectPanel::OnEnable() {
    isWorking = false;
    nextQuality = 1;
    Build();
    gameObject.GetInChildren<LoopScrollList>()->JumpTo(0);
}

void EquipSelectPanel::Build() {
    pieces = ListViews(EquipData::ListItems({.excludeLocked = true}), ListItemView::Mode::Salvage);
    Count();
}

EquipData::Items EquipSelectPanel::Chosen() const {
    EquipData::Items items;
    for (const ListItemView& each : pieces)
        if (each.isSelected) items.push_back(each.piece);
    return items;
}

void EquipSelectPanel::Count() {
    const EquipData::Items items = Chosen();
    chosen = static_cast<int>(items.size());
    gain = CellsOf(EquipData::GetLeastSalvage(items));
    quality = QualityName(nextQuality);
}

void EquipSelectPanel::OnTileClicked(int index) {
    ListItemView& tile = pieces.at(index);
    tile.SetSelected(!tile.isSelected);
    Count();
}

// Each time one quality more, but nothing that he wears.
void EquipSelectPanel::ChooseMore() {
    for (ListItemView& each : pieces)
        if (!each.isWorn && each.quality <= nextQuality) each.SetSelected(true);
    nextQuality = std::min(nextQuality + 1, precious - 1);
    Count();
}

void EquipSelectPanel::Confirm() {
    if (isWorking) return;
    int best = 0;
    bool isRaised = false;
    for (const ListItemView& each : pieces) {
        if (!each.isSelected) continue;
        best = std::max(best, each.quality);
        isRaised |= each.IsWornOrRaised();
    }
    if (best < precious && !isRaised) return TakeApart();
    const std::string question = isRaised ? Localization::Get(Texts::raisedQuestion)
                                          : Localization::Fill(Texts::preciousQuestion, QualityName(best));
    MessagePopup::Ask(question, Texts::takeApart, [this] { TakeApart(); });
}

void EquipSelectPanel::TakeApart() {
    const EquipData::Items items = Chosen();
    result = SalvageItems(items);
    if (result.empty()) return PanelManager::Refuse(Localization::Get(Texts::noRoom));
    isWorking = true;
    SoundManager::PlaySound(Sounds::takeApart);
    for (ListItemView& each : pieces) each.isPale = std::exchange(each.hasCheck, false);
    gameObject.Get<Animator>()->Play("take_apart");
}

void EquipSelectPanel::ShowResult() {
    isWorking = false;
    Build();
    ShowRefunds(result);
}

void EquipSelectPanel::OnCloseClick() { gameObject.SetActive(false); }
