#include "game/progress/day_counter_keys.h"
#include "game/progress/gear/equip_data.h"
#include "game/services/analytics.h"

#include <algorithm>

static bool Refuse(const char* why) {
    Log(fmt::format("gear: {}", why));
    return false;
}

int EquipData::GetMaxLevelFor(int quality, int stars) {
    return DataTable<QualityRow>::Need(quality).baseMaxLevel + 10 * stars;
}

const UpgradeCostRow* EquipData::GetUpgradeCost(int level) { return DataTable<UpgradeCostRow>::Get(level + 1); }

UpgradeCostRow EquipData::GetCumulativeCost(int level) {
    UpgradeCostRow sum;
    for (int each = 2; each <= level; ++each)
        if (const auto* row = DataTable<UpgradeCostRow>::Get(each)) {
            sum.materials += row->materials;
            sum.coins += row->coins;
        }
    return sum;
}

const StarRow* EquipData::GetStarRow(int stars) { return DataTable<StarRow>::Get(stars + 1); }

bool EquipData::LevelUp(EquipItem& item) {
    if (item.level >= item.GetMaxLevel()) return Refuse("this is the highest level");
    item.SetLevel(item.level + 1);
    item.Save();
    Analytics::LogEvent("gear_level", item.level);
    Tell(&item);
    return true;
}

static bool AnyWorn(const EquipData::Items& items) {
    return std::ranges::any_of(items, [](const Ref<EquipItem>& each) { return each->equipped; });
}

bool EquipData::StarUp(EquipItem& item, const Items& consumed) {
    if (item.data->quality < bestQuality) return Refuse("only the highest quality gets stars");
    if (!GetStarRow(item.stars)) return Refuse("it has all stars");
    const bool takesPlace = AnyWorn(consumed);
    Discard(consumed);
    ++item.stars;
    item.Save();
    if (takesPlace) Equip(item, false);
    const int total = DayCounterKeys::Add(Counter::StarUps);
    Analytics::LogEvent("gear_star", static_cast<int>(item.data->type), item.level, total);
    Tell();
    Tell(&item);
    return true;
}

static bool ShowsTheSame(const EquipAffix& one, const EquipAffix& other) {
    return one.Row().stat == other.Row().stat && one.value == other.value && one.ratio == other.ratio;
}

void EquipData::RerollAffix(EquipItem& item, std::size_t index) {
    EquipAffix& affix = item.affixes.at(index);
    const auto roll = [&] { return CreateAffix(item.data->type, item.data->quality); };
    auto rolled = roll();
    for (int more = 100; more > 0 && rolled && ShowsTheSame(*rolled, affix); --more) rolled = roll();
    if (rolled) affix = *rolled;
    ++item.rerollCount;
    item.Save();
    const int total = DayCounterKeys::Add(Counter::Rerolls);
    Analytics::LogEvent("gear_reroll", static_cast<int>(item.data->type), item.data->quality, total);
    Tell(&item);
}

const EquipRow* EquipData::GetNextTier(const EquipRow& row) { return DataTable<EquipRow>::Get(row.id + 100); }

bool EquipData::RaiseTier(EquipItem& item) {
    const EquipRow* next = GetNextTier(*item.data);
    if (!next) return Refuse("this is the highest tier");
    item.Setup(next->key);
    item.SetLevel(item.level);
    item.Save();
    DayCounterKeys::Add(Counter::GemDraws);
    Analytics::LogEvent("gear_tier", item.stars);
    Tell(&item);
    return true;
}

void EquipData::SetLocked(EquipItem& item, bool locked) {
    item.locked = locked;
    item.Save();
    Tell(&item);
}

bool EquipData::CanMerge(const Items& three) {
    if (three.size() != 3 || !AreThere(three) || three[0]->data->quality >= bestQuality) return false;
    return std::ranges::all_of(three, [&](const Ref<EquipItem>& each) {
        return each->data->type == three[0]->data->type && each->data->quality == three[0]->data->quality;
    });
}

EquipItem* EquipData::Merge(const Items& three) {
    if (!CanMerge(three)) return Refuse("these pieces cannot merge"), nullptr;
    const EquipItem& first = *three[0];
    const EquipRow& row = *first.data;
    auto made = CreateItem(row.type, row.quality + 1, true, row.tierLevel);
    if (!made) return nullptr;

    made->SetLevel(first.level);
    made->affixes = first.affixes;
    made->unknownAffixes = first.unknownAffixes;
    made->rerollCount = first.rerollCount;
    if (DataTable<QualityRow>::Need(row.quality + 1).addsAffix)
        if (const auto affix = CreateAffix(row.type, row.quality + 1)) made->affixes.push_back(*affix);
    Analytics::LogEvent("gear_merge", row.quality + 1);
    EquipItem& merged = OnItemGained(std::move(made), false);
    const bool takesPlace = AnyWorn(three);
    Discard(three);
    if (takesPlace) Equip(merged, false);
    DayCounterKeys::Add(Counter::Merges);
    return &merged;
}

// Most of what was paid for their levels, and what the bonus picks from the ranges of their quality.
static Rewards GainOf(const EquipData::Items& items, int (*bonus)(int least, int most)) {
    std::map<EquipSlot, int> materials;
    int coins = 0;
    for (const auto& each : items) {
        const UpgradeCostRow paid = EquipData::GetCumulativeCost(each->level);
        int& material = materials[each->data->slot];
        material += static_cast<int>(paid.materials * 0.9);
        coins += static_cast<int>(paid.coins * 0.8);
        const QualityRow& quality = *DataTable<QualityRow>::Get(each->data->quality);
        if (quality.materialRange.size() == 2) material += bonus(quality.materialRange[0], quality.materialRange[1]);
        if (quality.coinRange.size() == 2) coins += bonus(quality.coinRange[0], quality.coinRange[1]);
    }
    Rewards gain;
    for (const auto& [slot, count] : materials)
        if (count > 0) gain.push_back(RewardEntry::Of(EquipData::MaterialItem(slot), count));
    if (coins > 0) gain.push_back(RewardEntry::Of(ItemIds::Coins, coins));
    return gain;
}

Rewards EquipData::Salvage(const Items& items, bool withBonus) {
    const auto any = [](int least, int most) { return Service<Random>().Range(least, most + 1); };
    return withBonus ? GainOf(items, any) : GainOf(items, [](int, int) { return 0; });
}

Rewards EquipData::GetLeastSalvage(const Items& items) {
    return GainOf(items, [](int least, int) { return least; });
}
