#include "game/progress/gear/equip_data.h"

#include <algorithm>

using Items = EquipData::Items;

bool EquipData::Filter::Fits(const EquipRow& row) const {
    return row.slot == slot.value_or(row.slot) && row.tierLevel == tierLevel.value_or(row.tierLevel) &&
           row.quality == quality.value_or(row.quality);
}

static bool Passes(const EquipItem& item, const EquipData::Filter& filter) {
    return !(filter.excludeLocked && item.locked) && filter.Fits(*item.data);
}

// Worn pieces first, then by a rank that is lower for what comes earlier.
static Items Sorted(Items items, auto rank) {
    std::ranges::stable_sort(items, {}, [&](const Ref<EquipItem>& each) {
        const EquipItem& item = *each;
        return std::pair(!item.equipped, rank(item));
    });
    return items;
}

Items EquipData::ListItems(const Filter& filter) {
    Items items = AllItems();
    std::erase_if(items, [&](const Ref<EquipItem>& each) { return !Passes(*each, filter); });
    return Sorted(std::move(items), [&](const EquipItem& each) {
        const EquipRow& row = *each.data;
        const int type = static_cast<int>(row.type);
        if (filter.slot) return 10 * type - row.quality;
        return (each.equipped ? 100 : 10) * type - 10 * row.tierLevel - row.quality;
    });
}

Items EquipData::ListMergeItems(const Filter& filter) {
    Items items = AllItems();
    std::erase_if(items, [&](const Ref<EquipItem>& each) {
        return !Passes(*each, filter) || (filter.quality && each->data->tierLevel == topTierLevel);
    });
    return Sorted(std::move(items), [](const EquipItem& each) {
        return 10 * static_cast<int>(each.data->type) - 100 * each.data->tierLevel - each.data->quality;
    });
}

int EquipData::FindItemIdByRowId(int rowId) {
    for (const auto& each : AllItems())
        if (each->data->id == rowId) return each->id;
    return -1;
}

int EquipData::CountMatching(const EquipRow& row) {
    return static_cast<int>(std::ranges::count_if(
        AllItems(), [&](const Ref<EquipItem>& each) { return each->data == &row && !each->locked; }));
}

static bool IsOpenToMerge(const EquipItem& item) { return !item.locked && item.data->quality < bestQuality; }

std::map<const EquipRow*, int> EquipData::GetMergeCounts() {
    std::map<const EquipRow*, int> counts;
    for (const auto& each : AllItems())
        if (IsOpenToMerge(*each)) ++counts[each->data];
    return counts;
}

// Levels are paid back when a piece is used up, dice are not; and what has eaten a worn piece is worn.
static void PutBestFirst(Items& equal) {
    std::ranges::stable_sort(equal, std::greater(), [](const Ref<EquipItem>& each) {
        return std::tuple(each->rerollCount, each->equipped, each->level);
    });
}

std::vector<Items> EquipData::GetMergeGroups() {
    OrderedMap<int, Items> byRow;
    for (const auto& each : AllItems())
        if (IsOpenToMerge(*each)) byRow[each->data->id].push_back(each);
    std::vector<Items> groups;
    for (auto& [row, items] : byRow) {
        PutBestFirst(items);
        auto best = items.begin();
        for (auto end = items.end(); end - best >= 3; ++best, end -= 2) groups.push_back({*best, end[-2], end[-1]});
    }
    return groups;
}
