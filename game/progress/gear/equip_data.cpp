#include "game/progress/gear/equip_data.h"
#include "game/framework/event_bus.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"

#include <set>

// Making, owning and wearing. Beside this file: equip_upgrades, equip_lists, equip_rolls.

using Items = EquipData::Items;

static int Index(EquipSlot slot) { return static_cast<int>(slot) - 1; }

void EquipData::SetUp() {
    DataTable<EquipRow>::Load("equipment");
    DataTable<AffixRow>::Load("affixes");
    DataTable<QualityRow>::Load("equip_qualities");
    DataTable<UpgradeCostRow>::Load("equip_levels");
    DataTable<StarRow>::Load("equip_stars");
    DataTable<ChestRow>::Load("chests");
    DataTable<DropRow>::Load("drops");
    Registry<EquipItem>::Init();

    equippedIds.Value().resize(slotCount, 0);  // some may be of pieces whose row is missing today
    for (const auto& item : AllItems()) {
        item->SortAffixes();
        item->stars = std::clamp(item->stars, 0, EquipItem::mostStars);
        item->SetLevel(std::clamp(item->level, 1, EquipItem::highestLevel));  // its row may have changed, too
        item->equipped = GetWorn(item->data->slot) == item.Get();
    }
}

Items EquipData::AllItems() {
    Items all;
    for (const auto& [id, item] : Registry<EquipItem>::get_Records()) all.push_back(*item);
    return all;
}

bool EquipData::AreThere(const Items& items) {
    std::set<const EquipItem*> different = {nullptr};
    for (const auto& each : items) different.insert(each.Get());
    return different.size() == items.size() + 1;
}

void EquipData::Tell(EquipItem* item) {
    if (item) EventBus::Send(Events::equipmentChanged, Ref<Object>(item));
    else EventBus::Send(Events::equipmentChanged);
}

std::unique_ptr<EquipItem> EquipData::CreateItem(EquipType type, int quality, bool skipAffixes, int tierLevel) {
    const std::size_t tier = (tierLevel < 0 ? GameDataManager::GetPlayerLevel() : tierLevel) / 10;
    std::vector<const EquipRow*> rows;  // one for each tier
    for (const auto& [id, row] : DataTable<EquipRow>::get_Rows())
        if (row.type == type && row.quality == quality) rows.push_back(&row);
    if (rows.empty()) {
        Log(fmt::format("there is no gear of type {} and quality {}", static_cast<int>(type), quality));
        return nullptr;
    }
    auto item = std::make_unique<EquipItem>();
    item->Setup(rows[std::min(tier, rows.size() - 1)]->key);
    item->SetLevel(1);
    for (int each = 1; each <= quality && !skipAffixes; ++each)
        if (DataTable<QualityRow>::Need(each).addsAffix)
            if (const auto affix = CreateAffix(type, quality)) item->affixes.push_back(*affix);
    return item;
}

std::optional<EquipAffix> EquipData::CreateAffix(EquipType type, int quality) {
    std::vector<const AffixRow*> rows;
    for (const auto& [id, row] : DataTable<AffixRow>::get_Rows())
        if (row.quality == quality && (row.type == type || row.type == EquipType::None)) rows.push_back(&row);
    if (rows.empty()) {
        Log(fmt::format("there is no affix for type {} and quality {}", static_cast<int>(type), quality));
        return {};
    }
    const AffixRow& row = *Service<Random>().Pick(rows);
    const int roll = Service<Random>().Range(row.minRoll, row.maxRoll + 1);
    if (row.valueKind == AffixRow::Kind::Ratio) return EquipAffix{row.id, 0, roll / 1000.0f};
    return EquipAffix{row.id, roll, 0};
}

EquipItem& EquipData::OnItemGained(std::unique_ptr<EquipItem> item, bool notify) {
    EquipItem& gained = Registry<EquipItem>::Register(std::move(item), notify);
    DayCounterKeys::Add(Counter::GearGained);
    if (notify) Tell();
    return gained;
}

Items EquipData::AddItemsFromSpecs(const std::vector<EquipSpec>& specs) {
    Items added;
    for (const EquipSpec& each : specs)
        if (auto item = CreateItem(static_cast<EquipType>(each.type), each.quality, false, each.level))
            added.push_back(OnItemGained(std::move(item), false));
    Registry<EquipItem>::SaveIndex();
    Tell();
    return added;
}

void EquipData::Discard(const Items& items) {
    for (const auto& each : items) {
        if (each->equipped) SetWorn(each->data->slot, nullptr);
        Registry<EquipItem>::Remove(each->id, false);
    }
    Registry<EquipItem>::SaveIndex();
}

void EquipData::RemoveItems(const Items& items) {
    Discard(items);
    Tell();
}

// A damaged save may know a piece in two slots, but it has only one.
EquipItem* EquipData::GetWorn(EquipSlot slot) {
    EquipItem* item = GetItem(Service<EquipData>().equippedIds.Value()[Index(slot)]);
    return item && item->data->slot == slot ? item : nullptr;
}

static Items AllWorn() {
    Items worn;
    for (int slot = 1; slot <= slotCount; ++slot)
        if (EquipItem* item = EquipData::GetWorn(static_cast<EquipSlot>(slot))) worn.push_back(item);
    return worn;
}

void EquipData::SetWorn(EquipSlot slot, EquipItem* item) {
    if (EquipItem* old = GetWorn(slot)) old->equipped = false;
    if (item) item->equipped = true;
    auto& equippedIds = Service<EquipData>().equippedIds;
    equippedIds.Value()[Index(slot)] = item ? item->id : 0;
    equippedIds.Save();
}

EquipData::Changes EquipData::Equip(EquipItem& item, bool notify) {
    Changes changes;
    if (const EquipItem* old = GetWorn(item.data->slot)) changes[old->data->type] -= old->value;
    changes[item.data->type] += item.value;
    SetWorn(item.data->slot, &item);
    if (notify) Tell(&item);
    return changes;
}

EquipData::Changes EquipData::Unequip(EquipItem& item) {
    if (GetWorn(item.data->slot) != &item) return {};
    SetWorn(item.data->slot, nullptr);
    Tell(&item);
    return {{item.data->type, -item.value}};
}

Items EquipData::GetBetterItems() {
    std::map<EquipSlot, EquipItem*> best;
    for (const auto& item : AllWorn()) best[item->data->slot] = item.Get();
    for (const auto& each : AllItems()) {
        EquipItem*& known = best[each->data->slot];
        if (!known || each->value > known->value) known = each.Get();
    }
    Items better;
    for (const auto& [slot, item] : best)
        if (!item->equipped) better.push_back(item);
    return better;
}

EquipData::Changes EquipData::EquipBest() {
    Changes changes;
    for (const auto& each : GetBetterItems())
        for (const auto& [type, change] : Equip(*each, true)) changes[type] += change;
    return changes;
}

std::map<EquipType, StatBonus> EquipData::GetMainTotals() {
    std::map<EquipType, StatBonus> totals;
    for (int type = 1; type <= slotCount; ++type) totals[static_cast<EquipType>(type)];
    for (const auto& item : AllWorn()) totals[item->data->type].value += item->value;
    return totals;
}

std::array<StatBonus, affixStatCount> EquipData::GetAffixTotals() {
    std::array<StatBonus, affixStatCount> totals{};
    for (const auto& item : AllWorn())
        for (const EquipAffix& each : item->affixes) {
            StatBonus& total = totals[static_cast<int>(each.Row().stat)];
            if (each.Row().valueKind == AffixRow::Kind::Ratio) total.ratio += item->GetAffixRatio(each);
            else total.value += item->GetAffixValue(each);
        }
    return totals;
}

std::string EquipData::DescribeEquipped() {
    std::string text;
    for (int slot = 1; slot <= slotCount; ++slot) {
        const EquipItem* item = GetWorn(static_cast<EquipSlot>(slot));
        text += fmt::format("{}:{}", slot, item ? std::to_string(item->level) : "-");
        if (item)
            for (const EquipAffix& each : item->affixes)
                text += fmt::format(",{}={}", static_cast<int>(each.Row().stat), each.value ? each.value : each.ratio);
        text += ';';
    }
    return text;
}

int EquipData::MaterialItem(EquipSlot slot) {
    const bool isThere = slot >= EquipSlot::Lantern && slot <= EquipSlot::Boots;
    return isThere ? ItemIds::materials[Index(slot)] : ItemIds::None;
}

// The pictures of the first four are called by their slot, the others by the item.
std::string EquipData::GetMaterialIconPath(EquipSlot slot) {
    const int item = MaterialItem(slot);
    if (item == ItemIds::None) return "icons/uncertainty";
    return fmt::format("figures/materials/{}", slot < EquipSlot::Shield ? static_cast<int>(slot) : item);
}

void EquipData::GrantMaterial(EquipSlot slot, int count, bool showEffect) {
    if (MaterialItem(slot) == ItemIds::None) return;
    GameDataManager::AddItem(MaterialItem(slot), count, showEffect);
}

int EquipData::GetMaterialCount(EquipSlot slot) { return GameDataManager::GetItemCount(MaterialItem(slot)); }

Rewards EquipData::GrantLevelRewards(const std::vector<int>& found) {
    std::map<int, int> counts;
    for (const int slot : found) ++counts[slot];
    Rewards given;
    for (const auto& [number, count] : counts) {
        const auto slot = static_cast<EquipSlot>(number);
        if (MaterialItem(slot) == ItemIds::None) continue;  // a damaged save
        GrantMaterial(slot, count, false);
        given.push_back(RewardEntry::Of(MaterialItem(slot), count));
    }
    return given;
}
