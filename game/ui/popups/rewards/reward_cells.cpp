#include "game/ui/popups/rewards/reward_cells.h"
#include "engine/base/log.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/data/tables/localization.h"
#include "game/data/tables/number_text.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/item_ids.h"
#include "game/progress/reward_grant.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"

static std::string TextOf(const char* key, int id) { return Localization::Get(fmt::format(fmt::runtime(key), id)); }

// An empty one, if an update has taken it away since.
template <class T>
static T RowOf(int id) {
    const T* row = DataTable<T>::Get(id);
    return row ? *row : T();
}

RewardCell TokenCell(const std::string& key) {
    const TokenRow* row = DataTable<TokenRow>::Get(key);
    if (!row) Log(fmt::format("tables/tokens.json: there is no {}", key));
    if (Localization::Get(key).empty()) Log(fmt::format("texts: there is no {}", key));
    if (!row) return {.name = Localization::Get(key), .ground = "token_slate", .isToken = true, .color = "slate"};
    return {.name = Localization::Get(key),
            .picture = "icons/" + row->icon,
            .ground = "token_" + row->color,
            .isToken = true,
            .color = row->color};
}

RewardCell AbilityCell(int id) {
    RewardCell cell = TokenCell(fmt::format("ability_{}", id));
    const auto ability = RowOf<AbilityRow>(id);
    std::string value = ability.value != 0 ? PercentText(ability.value) : NumberText(ability.intValue);
    const Ref<PlayerController>& hero = GameRoot::get_Instance().hero;
    if (id == Abilities::healing && hero)  // in a run, the number is known
        value = NumberText(hero->HealingOf(RoundToInt(ability.value * hero->stats.maxHpBase)));
    cell.about = Localization::Fill(fmt::format("ability_text_{}", id), value);
    return cell;
}

static RewardCell SkillFor(int rooms, int id) {
    RewardCell cell = TokenCell(fmt::format("skill_{}", id));
    const auto skill = RowOf<SkillRow>(id);
    cell.about = Localization::Fill(fmt::format("skill_text_{}", id), PercentText(skill.factor),
                                    PercentText(skill.stackFactor), skill.amount);
    if (skill.kind == SkillRow::Timed) cell.about = Localization::Fill("skill_for_rooms", rooms, cell.about);
    return cell;
}

// The room in which it comes is over.
RewardCell SkillCell(int id) { return SkillFor(RowOf<SkillRow>(id).duration - 1, id); }

RewardCell OwnedSkillCell(int id) {
    const int* count = PlayerSkillSet::get_Instance().skills.Find(id);
    return SkillFor(std::max(1, (count ? *count : 0) - LevelController::get_Instance().roomFinished), id);
}

RewardCell ModifierCell(int id) {
    RewardCell cell = TokenCell(fmt::format("modifier_{}", id));
    const float value = RowOf<ModifierRow>(id).value;  // above 1 it is a number of seconds, or a factor
    cell.about = Localization::Fill(fmt::format("modifier_text_{}", id),
                                    value > 1 ? fmt::format("{:g}", value) : PercentText(value));
    return cell;
}

std::string HeroName(int hero) { return Localization::Get(RowOf<HeroRow>(hero).name); }
std::string HeroPicture(int hero) { return "figures/pieces/" + RowOf<HeroRow>(hero).figure; }

std::vector<RewardCell> GainedCells(const std::vector<int>& abilities, const std::vector<int>& skills) {
    ItemEffects gained;
    gained.ownedIds = abilities;
    std::vector<RewardCell> cells;
    for (const int id : gained.ListedIds()) cells.push_back(AbilityCell(id));
    for (const int id : skills) cells.push_back(SkillCell(id));
    return cells;
}

RewardCell ItemCell(int item, int count) {
    const RewardInfo info = GameDataManager::GetRewardInfo(item);
    return {.name = info.name,
            .about = info.description,
            .label = count > 0 ? NumberText(count) : "",
            .picture = info.picture,
            .ground = "tile_0",
            .color = info.color,
            .item = item,
            .count = count};
}

static std::string PictureOf(int slot, int quality) {
    static constexpr const char* pieces[] = {"chest", "lantern", "ring", "charm", "coat", "shield", "boots"};
    constexpr int brass = 2;  // as the plain figures are
    if (slot == 0 || quality == brass) return fmt::format("figures/pieces/{}", pieces[slot]);  // 0: anything
    return fmt::format("figures/pieces/{}_{}", pieces[slot], quality);
}

const char* GearIcon(EquipSlot slot) {
    static constexpr const char* icons[] = {"lantern-flame", "diamond-ring", "shamrock",
                                            "pirate-coat",   "round-shield", "boots"};
    return icons[static_cast<int>(slot) - 1];
}

static RewardCell GearLook(int quality, int slot) {
    return {.quality = quality,
            .picture = PictureOf(slot, quality),
            .ground = fmt::format("tile_{}", quality),
            .color = DataTable<QualityRow>::Need(quality).color};
}

static int TierOf(const EquipRow& row) { return std::clamp(row.tierLevel / 10, 0, 4); }

RewardCell GearPicture(const EquipRow& row) {
    RewardCell cell = GearLook(row.quality, static_cast<int>(row.slot));
    for (int i = 0; i <= TierOf(row); ++i) cell.tier += "•";
    return cell;
}

std::vector<RewardStat> GearLines(const EquipItem& piece, bool withGain, int moreStars) {
    const std::string value = NumberText(piece.value), gain = BonusText(NumberText(piece.GetNextLevelGain()));
    std::vector<RewardStat> lines = {{TextOf("gear_value_{}", static_cast<int>(piece.data->type)),
                                      withGain ? Localization::Fill("gear_gain", value, gain) : value}};
    for (const EquipAffix& each : piece.affixes) {
        const bool isFlat = each.Row().valueKind == AffixRow::Kind::Flat;
        lines.push_back({TextOf("gear_bonus_{}", static_cast<int>(each.Row().stat)),
                         BonusText(isFlat ? NumberText(piece.GetAffixValue(each, moreStars))
                                          : PercentText(piece.GetAffixRatio(each, moreStars)))});
    }
    return lines;
}

RewardCell GearCell(const EquipRow& row, int count, const EquipItem* piece) {
    static constexpr const char* numerals[] = {"I", "II", "III", "IV", "V"};
    RewardCell cell = GearPicture(row);
    const int name = 10 * (row.quality - 1) + static_cast<int>(row.slot);
    cell.name = Localization::Fill(fmt::format("gear_{}", name), numerals[TierOf(row)]);
    cell.label = count > 1 ? NumberText(count) : TextOf("gear_quality_{}", row.quality);
    const auto sample = piece ? nullptr : EquipData::CreateItem(row.type, row.quality, true, row.tierLevel);
    if (piece || sample) cell.stats = GearLines(piece ? *piece : *sample);
    return cell;
}

static RewardCell BundleCell(const EquipData::Pieces& pieces) {
    RewardCell cell = GearLook(std::max(pieces.quality, 1), pieces.slot);
    if (pieces.quality > 0) {
        const std::string quality = TextOf("gear_quality_{}", pieces.quality);
        cell.name = Localization::Fill("reward_gear", quality);
        cell.about = Localization::Fill("reward_gear_text", quality);
        cell.label = quality;
    } else {
        cell.name = Localization::Fill("reward_gear_tier", pieces.tier);
        cell.about = Localization::Fill("reward_gear_tier_text", pieces.tier);
        cell.quality = 0;
        cell.ground = "tile_0";
    }
    if (pieces.count > 1 || cell.label.empty()) cell.label = NumberText(pieces.count);
    return cell;
}

static RewardCell PrivilegeCell(const RewardEntry& reward) {
    if (const auto bundle = EquipData::BundleOf(reward)) return BundleCell(*bundle);
    RewardCell cell = ItemCell(reward.id, reward.count);
    cell.item = 0;
    if (const int hero = HeroOf(reward)) {
        const std::string name = HeroName(hero);
        cell.name = Localization::Fill("privilege_hero", name);
        cell.about = Localization::Fill("privilege_hero_text", name);
        cell.picture = HeroPicture(hero);
        cell.label.clear();
        cell.count = 0;
    } else {
        cell.name = TextOf("privilege_{}", reward.id);
        cell.about = TextOf("privilege_text_{}", reward.id);
        cell.picture = GameDataManager::GetRewardInfo(reward.id).icon;
        cell.ground = "token_" + cell.color;
        cell.isToken = true;
        if (reward.count == 1) cell.label.clear(), cell.count = 0;
    }
    return cell;
}

static RewardCell ChestCell(const RewardEntry& reward) {
    static constexpr const char* chests[] = {"chest", "chest_plum", "chest_royal", "chest_royal"};
    constexpr int tenRoyal = 4;
    const int count = reward.id == tenRoyal ? 10 * reward.count : reward.count;
    return {.name = TextOf("chest_{}", reward.id),
            .about = TextOf("chest_text_{}", reward.id),
            .label = count > 1 ? NumberText(count) : "",
            .picture = fmt::format("figures/pieces/{}", chests[reward.id - 1]),
            .ground = "tile_0",
            .color = "marigold"};
}

static RewardCell CellOf(const RewardEntry& reward) {
    switch (reward.kind) {
        case RewardKind::Coins: return ItemCell(ItemIds::Coins, reward.count);
        case RewardKind::Gems: return ItemCell(ItemIds::Gems, reward.count);
        case RewardKind::Special: return SkillCell(reward.id);
        case RewardKind::Privilege: return PrivilegeCell(reward);
        case RewardKind::Equipment:
        case RewardKind::EquipmentCode:
            if (const EquipRow* row = DataTable<EquipRow>::Get(reward.id))
                return GearCell(*row, reward.count, reward.piece.Get());
            return {};
        case RewardKind::Chest: return ChestCell(reward);
        case RewardKind::Item: break;
        default: return {};
    }
    if (reward.id != ItemIds::AnyMaterial) return ItemCell(reward.id, reward.count);
    RewardCell mixture = ItemCell(ItemIds::Felt, reward.count);
    mixture.name = Localization::Get("reward_materials");
    mixture.about = Localization::Get("reward_materials_text");
    return mixture;
}

std::vector<RewardCell> CellsOf(const Rewards& rewards) {
    std::vector<RewardCell> cells;
    for (const RewardEntry& each : rewards) cells.push_back(CellOf(each));
    return cells;
}
