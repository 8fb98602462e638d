#include "game/ui/popups/gear/equip_merge_panel.h"
#include "engine/motion/animator.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/names.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/names.h"
#include "game/ui/popups/gear/raised_gear.h"
#include "game/ui/widgets/loop_scroll_list.h"

#include <algorithm>

static GearTile PreviewOf(const EquipItem& best) {
    const EquipRow& row = *best.data;
    const auto next = EquipData::CreateItem(row.type, row.quality + 1, true, row.tierLevel);
    if (!next) return {};
    next->SetLevel(best.level);
    return TileOf(*next);
}

void EquipMergePanel::OnEnable() {
    constexpr std::size_t most = 40;
    isDone = false;
    results.clear();
    sets.clear();
    for (const EquipData::Items& each : EquipData::GetMergeGroups()) {
        if (sets.size() == most) break;
        MergeSetItem& set = sets.emplace_back(each);
        for (const auto& piece : each) set.tiles.push_back(TileOf(*piece));
        set.preview = PreviewOf(*each[0]);
        set.isTicked = IsHarmless(each);
    }
    for (const auto& list : gameObject.GetAllInChildren<LoopScrollList>()) list->JumpTo(0);
}

void EquipMergePanel::Refresh() { ticked = static_cast<int>(std::ranges::count_if(sets, &MergeSetItem::isTicked)); }

void EquipMergePanel::OnToggle(int set) { sets.at(set).isTicked = !sets.at(set).isTicked; }

void EquipMergePanel::MergeSelected() {
    if (isDone || !results.empty()) return;
    std::vector<EquipData::Items> chosen;
    for (const MergeSetItem& each : sets)
        if (each.isTicked) chosen.push_back(each.pieces);
    if (chosen.empty()) return Close();
    MergeKnowingly(chosen, [=, this] { Merge(chosen); });
}

void EquipMergePanel::Merge(const std::vector<EquipData::Items>& chosen) {
    const Merged merged = MergeSets(chosen);
    if (merged.made.empty()) return PanelManager::Refuse(Localization::Get(Texts::noRoom));
    refunds = merged.refunds;
    auto next = merged.made.begin();
    for (const MergeSetItem& each : sets)
        if (each.isTicked && !each.pieces[0]) results.push_back({each.tiles[0], TileOf(**next++)});
    gameObject.Get<Animator>()->Play("turn_over");
}

void EquipMergePanel::ShowResults() {
    isDone = true;
    SoundManager::PlaySound(Sounds::merge);
    ShowRefunds(refunds);
}

void EquipMergePanel::Close() { gameObject.SetActive(false); }
