#include "game/ui/popups/gifts/gift_views.h"
#include "game/data/tables/localization.h"
#include "game/ui/popups/rewards/fly_reward.h"

#include <algorithm>

RewardCell GiftCell(const GiftRow& gift) {
    RewardCell first = gift.rewards.empty() ? RewardCell() : CellsOf(gift.rewards)[0];
    if (!gift.picture.empty()) first.picture = gift.picture;
    return first;
}

static RewardCell WhatOpens(LevelReward reward) {
    const auto [kind, value] = reward;
    if (kind == RecordRewardKind::Ability) return AbilityCell(value);
    if (kind != RecordRewardKind::Hero) return TokenCell(fmt::format("level_reward_{}", static_cast<int>(kind)));
    return {.name = HeroName(value),
            .about = Localization::Get(fmt::format("hero_text_{}", value)),
            .picture = HeroPicture(value),
            .ground = "tile_0"};
}

LevelGift LevelGift::Of(const LevelRewardRecord& record) {
    const PlayerLevelRow& row = *record.data;
    const bool isClaimed = record.state == LevelRewardRecord::Claimed;
    const bool hasJoined = isClaimed && row.reward.kind == RecordRewardKind::Hero;
    const Rewards rewards = hasJoined ? Rewards() : GetLevelRewards(row);
    const std::string key = rewards.empty() ? std::to_string(static_cast<int>(row.reward.kind)) : "gift";
    const RewardCell cell = rewards.empty() ? WhatOpens(row.reward) : CellsOf(rewards)[0];
    const std::string name = Localization::Get("level_reward_" + key);
    return {.level = row.id,
            .name = name,
            .about = Localization::Fill("level_reward_text_" + key, cell.name),
            .cell = cell,
            .what = cell.name == name ? "" : cell.name,
            .isClaimed = isClaimed};
}

void ShowGiven(const Rewards& given, Ref<GameObject> from) {
    const std::vector<RewardCell> cells = CellsOf(given);
    if (!std::ranges::all_of(cells, &RewardCell::item)) return ShowChest(given, 0);
    for (const RewardCell& each : cells) FlyReward::Show(each.item, each.count, from);
}

int ChestIn(const Rewards& promised) {
    const auto chest = std::ranges::find(promised, RewardKind::Chest, &RewardEntry::kind);
    return chest == promised.end() ? 0 : chest->id;
}
