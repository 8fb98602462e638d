#include "game/ui/popups/gear/equip_merge_view.h"
#include "engine/motion/animator.h"
#include "engine/system/input.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/progress/names.h"
#include "game/run/game_root.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/equip_panel.h"
#include "game/ui/popups/gear/names.h"
#include "game/ui/popups/gear/raised_gear.h"
#include "game/ui/widgets/loop_scroll_list.h"

#include <algorithm>

static constexpr int slotsToFill = 3;

void EquipMergeView::Awake() {
    Watch({Events::equipmentChanged}, [this] {
        if (!isWorking) RefreshBag();
    });
}

void EquipMergeView::OnEnable() {
    Reset();
    gameObject.GetInChildren<LoopScrollList>()->JumpTo(0);
}

void EquipMergeView::Reset() {
    isWorking = false;
    RefreshBag();
}

void EquipMergeView::RefreshBag() {
    slots.assign(slotsToFill, {});
    pieces = ListViews(EquipData::ListItems({.excludeLocked = true}), ListItemView::Mode::Merge);
    const auto counts = EquipData::GetMergeCounts();
    hasSets = false;
    for (ListItemView& each : pieces) {
        const auto equal = counts.find(each.piece->data);
        each.isMarked = equal != counts.end() && equal->second >= slotsToFill;
        hasSets |= each.isMarked;
    }
}

void EquipMergeView::Refresh() {
    if (isWorking) return;
    filled = CountFilled(slots);
    canMergeAll = hasSets && filled == 0;
    const EquipItem* first = slots[0].piece.Get();
    for (ListItemView& each : pieces) {
        const EquipRow& row = *each.piece->data;
        const bool isTaken = Contains(slots, each);
        const bool fits = first ? &row == first->data && filled < slotsToFill : row.quality < bestQuality;
        each.clickable = isTaken || fits;
        each.SetSelected(isTaken);
    }
}

void EquipMergeView::Update() {
    if (GameRoot::get_Instance().debugMode && Input::IsDown("C")) AutoFill();
}

void EquipMergeView::OnTileClicked(int index) {
    PanelManager::PushPanel<EquipPanel>(PanelId::GearDetail)
        .Build(EquipPanel::Merge, *pieces.at(index).piece, BasePanel::CloseTop, [this, index] {
            Select(index);
            BasePanel::CloseTop();
        });
}

void EquipMergeView::Select(int index) { PutIn(slots, pieces.at(index)); }

void EquipMergeView::Deselect(int slot) {
    if (slot == 0) slots.assign(slotsToFill, {});
    else slots.at(slot) = {};
}

void EquipMergeView::AutoFill() {
    const Ref<EquipItem> first = slots[0].piece;
    if (!first) return;
    std::vector<int> equal;
    for (int i = 0; i < std::ssize(pieces); ++i)
        if (pieces[i].piece->data == first->data && !Contains(slots, pieces[i])) equal.push_back(i);
    std::ranges::stable_sort(equal, {}, [this](int index) {
        const EquipItem& piece = *pieces[index].piece;
        return std::tuple(piece.rerollCount, piece.level, piece.equipped);
    });
    for (const int each : equal) Select(each);
}

void EquipMergeView::OnMergeClick() {
    if (!isWorking && CountFilled(slots) == slotsToFill) MergeKnowingly({Chosen()}, [this] { Merge(); });
}

EquipData::Items EquipMergeView::Chosen() const { return {slots[0].piece, slots[1].piece, slots[2].piece}; }

void EquipMergeView::Merge() {
    merged = MergeSets({Chosen()});
    if (merged.made.empty()) return PanelManager::Refuse(Localization::Get(Texts::noRoom));
    isWorking = true;
    made = TileOf(*merged.made[0]);
    gameObject.Get<Animator>()->Play("merge");
}

void EquipMergeView::PlayMergeSound() { SoundManager::PlaySound(Sounds::merge); }

void EquipMergeView::FinishMerge() {
    Reset();
    ShowRaisedGear(*merged.made[0], Texts::merged, merged.refunds);
}

void EquipMergeView::OnMergeAllClick() {
    EventBus::Send(Events::covered);
    gameObject.Find(Parts::mergeAll)->SetActive(true);
}

void EquipMergeView::OnCloseClick() {
    const auto above = gameObject.Find(Parts::mergeAll);  // a key closes that first
    (above->IsActiveSelf() ? *above : gameObject).SetActive(false);
}
