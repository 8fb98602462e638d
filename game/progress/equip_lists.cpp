#include "game/progress/equip_data.h"

#include <algorithm>

static bool Passes(const EquipItem& item, const EquipData::Filter& filter) {
    const EquipRow& row = *item.data;
    return !(filter.excludeLocked && item.locked) && row.slot == filter.slot.value_or(row.slot) &&
           row.tierLevel == filter.tierLevel.value_or(row.tierLevel) &&
           row.quality == filter.quality.value_or(row.quality);
}

// Worn pieces first, then by a rank that is lower for what comes earlier.
template <class Rank>
static EquipData::Items Sorted(EquipData::Items items, Rank rank) {
    std::stable_sort(items.begin(), items.end(), [&](const EquipItem* one, const EquipItem* other) {
        return std::pair(!one->equipped, rank(*one)) < std::pair(!other->equipped, rank(*other));
    });
    return items;
}

EquipData::Items EquipData::GetUnequippedItems() {
    Items items = AllItems();
    std::erase_if(items, [](const EquipItem* each) { return each->equipped; });
    return items;
}

EquipData::Items EquipData::ListItems(const Filter& filter) {
    Items items = AllItems();
    std::erase_if(items, [&](const EquipItem* each) { return !Passes(*each, filter); });
    return Sorted(std::move(items), [&](const EquipItem& each) {
        const EquipRow& row = *each.data;
        const int type = static_cast<int>(row.type);
        if (filter.slot) return 10 * type - row.quality;
        return (each.equipped ? 100 : 10) * type - 10 * row.tierLevel - row.quality;
    });
}

EquipData::Items EquipData::ListMergeItems(const Filter& filter) {
    constexpr int topTier = 40;
    Items items = AllItems();
    std::erase_if(items, [&](const EquipItem* each) {
        return !Passes(*each, filter) || (filter.quality && each->data->tierLevel == topTier);
    });
    return Sorted(std::move(items), [](const EquipItem& each) {
        return 10 * static_cast<int>(each.data->type) - 100 * each.data->tierLevel - each.data->quality;
    });
}

int EquipData::CountItemsOfQuality(int quality) { return static_cast<int>(ListItems({.quality = quality}).size()); }

int EquipData::CountMatching(EquipType type, int quality, int tierLevel) {
    const Items all = AllItems();
    return static_cast<int>(std::count_if(all.begin(), all.end(), [&](const EquipItem* each) {
        return each->data->type == type &&
               Passes(*each, {.tierLevel = tierLevel, .quality = quality, .excludeLocked = true});
    }));
}

std::vector<EquipData::Items> EquipData::GetMergeGroups() {
    OrderedMap<int, Items> byRow;
    for (EquipItem* each : AllItems())
        if (!each->locked && each->data->quality < 5) byRow[each->data->id].push_back(each);
    std::vector<Items> groups;
    for (auto& [row, items] : byRow)
        if (items.size() >= 3) groups.push_back(std::move(items));
    return groups;
}

bool EquipData::HasMergeableSet() { return !GetMergeGroups().empty(); }
