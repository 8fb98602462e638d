#include "game/progress/activity_calendar.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/reward_grant.h"
#include "game/run/game_root.h"

bool ChestRow::ParseField(const FieldDescriptor& field) {
    if (field.name == "prices" && field.value.As<std::vector<int>>().empty()) ThrowBadData("a chest needs a price");
    return false;
}

static int Roll(int from, int to) { return Service<Random>().Range(from, to + 1); }

int EquipData::GetChapterTier() { return GameDataManager::GetPlayerLevel() / 10 + 1; }

// Draws a tier, weighted by how far it lies below the player's own.
static int RollTier(int (*weightOf)(int below)) {
    std::vector<int> weights;
    for (int tier = 0; tier < 5; ++tier) weights.push_back(weightOf(GameDataManager::GetPlayerLevel() / 10 - tier));
    return 10 * std::max(RandomUtil::WeightedIndex(weights), 0);
}

// His own is rare, the two below it are the usual ones.
int EquipData::RollTierLevel() {
    return RollTier([](int below) { return below <= 2 ? 30 * below + 10 : 0; });
}
int EquipData::RollTierLevelSteep() {
    return RollTier([](int below) { return 20 * below + 10; });
}

int EquipData::RollQuality(int lowest, int highest) {
    std::vector<int> weights;
    for (int quality = lowest; quality <= highest; ++quality) weights.push_back(20 * (highest - quality) + 10);
    return lowest + std::max(RandomUtil::WeightedIndex(weights), 0);
}

static int QualityOf(const EquipData::Pieces& pieces) {
    if (pieces.quality > 0) return pieces.quality;
    if (pieces.highest == 0) return Service<Random>().Range(0.0f, 1.0f) <= 0.25f ? 2 : 1;
    return EquipData::RollQuality(pieces.lowest, pieces.highest);
}

int EquipData::LookupStep(int quality) { return quality < 2 || quality > bestQuality ? -1 : std::max(quality - 3, 0); }

Rewards EquipData::MakeEquipPieces(const Pieces& pieces) {
    const int tier = pieces.tier > 0 ? pieces.tier : GetChapterTier();
    OrderedMap<int, int> counts;  // by the id of the EquipRow
    for (int i = 0; i < pieces.count; ++i) {
        const int slot = pieces.slot > 0 ? pieces.slot : Roll(1, slotCount);
        ++counts[100 * (tier - 1) + 10 * (QualityOf(pieces) - 1) + slot];
    }
    Rewards made;
    for (const auto& [id, count] : counts) made.push_back({{}, RewardKind::EquipmentCode, id, count});
    return made;
}

static Rewards SplitMaterials(int count) {
    std::map<int, int> bySlot;
    for (int left = count; left > 0;) {
        const int slot = Roll(1, slotCount), part = Roll(1, left);
        bySlot[slot] += part;
        left -= part;
    }
    Rewards split;
    for (const auto& [slot, part] : bySlot)
        split.push_back(RewardEntry::Of(EquipData::MaterialItem(static_cast<EquipSlot>(slot)), part));
    return split;
}

std::optional<EquipData::Pieces> EquipData::BundleOf(const RewardEntry& reward) {
    constexpr int lastDigit = -1;
    // The last digit of their number is what the row leaves open. Tier 0 is the player's.
    static constexpr struct {
        int first, last, tier, quality, slot;
    } bundles[] = {
        {121, 125, lastDigit, 0, 0}, {126, 126, 0, 0, 0},         {131, 135, 5, lastDigit, 0},
        {141, 146, 5, 0, lastDigit}, {151, 155, 0, lastDigit, 0}, {235, 235, 1, lastDigit, 0},
        {241, 246, 2, 0, lastDigit}, {334, 335, 2, lastDigit, 0}, {341, 346, 3, 0, lastDigit},
        {434, 435, 3, lastDigit, 0}, {441, 446, 4, 0, lastDigit}, {534, 535, 4, lastDigit, 0},
    };
    for (const auto& each : bundles) {
        if (reward.kind != RewardKind::Privilege || reward.id < each.first || reward.id > each.last) continue;
        const auto open = [&](int value) { return value == lastDigit ? reward.id % 10 : value; };
        const int tier = each.tier == 0 ? GetChapterTier() : open(each.tier);
        Pieces pieces{reward.count, tier, open(each.slot), open(each.quality)};
        if (each.quality == 0) pieces.lowest = 1, pieces.highest = 3;
        return pieces;
    }
    return {};
}

Rewards EquipData::ExpandReward(const RewardEntry& reward) {
    if (reward.kind == RewardKind::Item && reward.id == ItemIds::AnyMaterial) return SplitMaterials(reward.count);
    if (const auto bundle = BundleOf(reward)) return MakeEquipPieces(*bundle);
    Rewards all;
    if (reward.kind == RewardKind::Chest) {
        for (int i = 0; i < reward.count; ++i) std::ranges::copy(OpenChest(reward.id, true), std::back_inserter(all));
        return all;
    }
    if (reward.kind == RewardKind::Privilege && reward.id == monthCard) all = ActivityCalendar::GetCard().atOnce;
    all.insert(all.begin(), reward);
    return all;
}

Rewards EquipData::ExpandRewards(const Rewards& rewards) {
    Rewards all;
    for (const RewardEntry& each : rewards)
        for (const RewardEntry& one : ExpandReward(each)) all.push_back(one);
    return all;
}

Rewards EquipData::ListEquip(const Rewards& list, const Filter& filter) {
    Rewards fitting;
    for (const RewardEntry& each : list) {
        const EquipRow* row = each.kind == RewardKind::Equipment ? DataTable<EquipRow>::Get(each.id) : nullptr;
        if (row && filter.Fits(*row)) fitting.push_back(each);
    }
    return fitting;
}

RewardEntry EquipData::PickEquip(const Rewards& list, const Filter& filter) {
    const Rewards fitting = ListEquip(list, filter);
    if (fitting.empty()) throw std::logic_error("there is no such gear to pick from");
    return Service<Random>().Pick(fitting);
}

static RewardEntry WithTier(RewardEntry entry, int tierLevel) {
    if (entry.kind == RewardKind::Equipment) entry.id = entry.id % 100 + 10 * tierLevel;
    return entry;
}
static RewardEntry WithTier(const RewardEntry& entry) { return WithTier(entry, EquipData::RollTierLevel()); }

Rewards EquipData::SetChestTier(int tier, int type) {
    Rewards list = DataTable<ChestRow>::Need(type).paidRewards;
    for (RewardEntry& each : list) each = WithTier(each, 10 * (tier - 1));
    return list;
}

static RewardEntry Draw(const Rewards& list) {
    const RewardEntry* chosen = RandomUtil::WeightedChoice(list);
    if (!chosen) throw std::logic_error("a chest is empty");
    return WithTier({{}, chosen->kind, chosen->id, chosen->count});
}

// The first chest of a kind has something special, if its list still has that.
static RewardEntry DrawPromised(const Rewards& list, const EquipData::Filter& promise) {
    return EquipData::ListEquip(list, promise).empty() ? Draw(list) : WithTier(EquipData::PickEquip(list, promise));
}

Rewards EquipData::OpenChest(int type, bool useFreeList) {
    constexpr int tenDraw = 4, developersCoat = 44;
    const ChestRow* row = DataTable<ChestRow>::Get(type);
    if (!row) throw std::logic_error(fmt::format("there is no chest {}", type));
    const Rewards& list = useFreeList ? row->freeRewards : row->paidRewards;
    SavedValue<bool> opened(fmt::format("chest_{}_opened", type));
    const bool isFirst = type <= tenDraw && !opened;

    Rewards drawn;
    if (type == tenDraw) {
        const int lucky = Roll(0, 9);
        for (int i = 0; i < 10; ++i) {
            if (i == lucky)
                drawn.push_back(isFirst ? PickEquip(list, {.quality = 5}) : WithTier(PickEquip(list, {.quality = 4})));
            else drawn.push_back(Draw(list));
            if (i != lucky && GameRoot::get_Instance().debugMode) drawn.back().id = developersCoat;
        }
    } else if (isFirst) {
        constexpr int promised[] = {0, 1, 2, 4};  // quality, by chest
        Filter promise{.quality = promised[type]};
        if (type == 1) promise.slot = EquipSlot::Lantern;
        drawn.push_back(DrawPromised(list, promise));
    } else {
        drawn.push_back(Draw(list));
    }
    if (isFirst) opened = true;
    return drawn;
}

int EquipData::PickRandomEquipId(int quality, TierRule rule) {
    const int tierLevel = rule == TierRule::Player        ? GameDataManager::GetPlayerLevel() / 10 * 10
                          : rule == TierRule::Rolled      ? RollTierLevel()
                          : rule == TierRule::RolledSteep ? RollTierLevelSteep()
                                                          : -1;
    std::vector<int> ids;
    for (const auto& [id, row] : DataTable<EquipRow>::get_Rows())
        if (row.quality == quality && (tierLevel < 0 || row.tierLevel == tierLevel)) ids.push_back(id);
    return RandomUtil::RandomElement(ids);
}

EquipSpec EquipData::RollEquipDrop(int chapterId, GameMode mode) {
    EquipSpec spec{.type = Roll(1, slotCount), .quality = 1, .level = 0};
    const DropRow* row = DataTable<DropRow>::Get(chapterId);
    if (!row) return spec;
    const auto draw = [&](int& value, const std::vector<DropValue>& list) {
        if (const DropValue* drawn = RandomUtil::WeightedChoice(list)) value = drawn->value;
    };
    if (mode == GameMode::Adventure) draw(spec.quality, row->dropQualities0), draw(spec.level, row->dropTierLevels0);
    if (mode == GameMode::Hard) draw(spec.quality, row->dropQualities2), draw(spec.level, row->dropTierLevels2);
    if (mode == GameMode::Heroic) draw(spec.quality, row->dropQualities3), draw(spec.level, row->dropTierLevels3);
    return spec;
}
