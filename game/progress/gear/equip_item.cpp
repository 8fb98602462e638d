#include "game/progress/gear/equip_item.h"
#include "engine/base/rounding.h"
#include "game/progress/gear/equip_data.h"

static int ValueAt(const EquipRow& row, int level) { return static_cast<int>((level * 0.2f + 1) * row.baseValue); }

void EquipItem::SetLevel(int newLevel) {
    level = newLevel;
    value = ValueAt(*data, level);
}

void EquipItem::SortAffixes() {
    std::vector<EquipAffix> all = std::exchange(affixes, {});
    all.insert(all.end(), unknownAffixes.begin(), unknownAffixes.end());
    unknownAffixes.clear();
    for (const EquipAffix& each : all)
        (DataTable<AffixRow>::Get(each.rowId) ? affixes : unknownAffixes).push_back(each);
}

int EquipItem::GetMaxLevel() const { return EquipData::GetMaxLevelFor(data->quality, stars); }

int EquipItem::GetNextLevelGain() const { return level < GetMaxLevel() ? ValueAt(*data, level + 1) - value : -1; }

int EquipItem::GetRerollPrice() const {
    int price = 1;
    while (3 * price * (price + 1) / 2 <= rerollCount) ++price;
    return price;
}

static float AffixFactor(const EquipItem& item, const EquipAffix& affix, int moreStars) {
    return DataTable<QualityRow>::Need(item.data->quality).affixFactor +
           affix.Row().starGrowth * (item.stars + moreStars);
}

int EquipItem::GetAffixValue(const EquipAffix& affix, int moreStars) const {
    return RoundToInt(AffixFactor(*this, affix, moreStars) * affix.value);
}

float EquipItem::GetAffixRatio(const EquipAffix& affix, int moreStars) const {
    return AffixFactor(*this, affix, moreStars) * affix.ratio;
}
