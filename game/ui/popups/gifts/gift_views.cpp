#include "game/ui/popups/gifts/gift_views.h"
#include "game/data/tables/localization.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/fly_reward.h"
#include "game/ui/popups/rewards/reward_list_view.h"

#include <algorithm>

std::vector<RewardCell> GiftCells(const GiftRow& gift) {
    std::vector<RewardCell> cells = CellsOf(gift.rewards);
    if (gift.chest == 0) return cells;
    cells.insert(cells.begin(), {.name = Localization::Get(fmt::format("chest_{}", gift.chest)),
                                 .about = Localization::Get(fmt::format("chest_text_{}", gift.chest)),
                                 .picture = gift.picture,
                                 .ground = "tile_0"});
    return cells;
}

RewardCell GiftCell(const GiftRow& gift) {
    RewardCell first = GiftCells(gift).at(0);
    if (!gift.picture.empty()) first.picture = gift.picture;
    return first;
}

LevelGift LevelGift::Of(const LevelRewardRecord& record) {
    const PlayerLevelRow& row = *record.data;
    const Rewards rewards = GetLevelRewards(row);
    const auto kind = RecordRewardKind(row.reward.at(0));
    const int value = row.reward.at(1);
    const std::string what = rewards.empty() ? std::to_string(row.reward[0]) : "gift";
    LevelGift gift{.level = row.id,
                   .name = Localization::Get("level_reward_" + what),
                   .about = Localization::Get("level_reward_text_" + what),
                   .isClaimed = record.state == LevelRewardRecord::Claimed};
    if (!rewards.empty()) gift.cell = CellsOf(rewards)[0];
    else if (kind == RecordRewardKind::Ability) gift.cell = AbilityCell(value);
    else gift.cell = TokenCell("level_reward_" + what);
    if (kind == RecordRewardKind::Hero && rewards.empty()) {
        const std::string hero = Localization::Get(fmt::format("hero_{}", value));
        gift.about = Localization::Fill("level_reward_text_7", hero);
        gift.cell = {.name = hero, .about = gift.about, .picture = HeroPicture(value), .ground = "tile_0"};
    }
    if (gift.cell.name != gift.name) gift.what = gift.cell.name;
    return gift;
}

void ShowGiven(const Rewards& given, Ref<GameObject> from) {
    const std::vector<RewardCell> cells = CellsOf(given);
    if (!std::ranges::all_of(cells, &RewardCell::item)) return ShowChest(given, 0);
    for (const RewardCell& each : cells) FlyReward::Show(each.item, each.count, from);
}

void ShowChest(const Rewards& given, int chest) {
    if (!given.empty())
        PanelManager::PushPanel<RewardListView>(PanelId::RewardReveal).Build(given, std::max(chest - 1, 0));
}
