#include "game/progress/reward_cells.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/reward_grant.h"

static RewardCell CellOf(const RewardEntry& reward) {
    if (reward.kind == RewardKind::Coins) return {"icons/acorn", Localization::Get("item_101"), reward.count};
    if (reward.kind == RewardKind::Gems) return {"icons/cut-diamond", Localization::Get("item_102"), reward.count};
    const RewardInfo info = GameDataManager::GetRewardInfo(PlayerItem(RewardItem(reward.id)));
    return {info.icon, info.name, reward.count};
}

std::vector<RewardCell> CellsOf(const Rewards& rewards) {
    std::vector<RewardCell> cells;
    for (const RewardEntry& each : rewards) cells.push_back(CellOf(each));
    return cells;
}
