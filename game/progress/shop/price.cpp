#include "game/progress/shop/price.h"
#include "game/progress/game_data_manager.h"

std::int64_t Balance(int item) {
    GameDataManager& player = GameDataManager::get_Instance();
    if (item == ItemIds::Coins) return player.GetCoins();
    if (item == ItemIds::Gems) return player.GetGems();
    if (item == ItemIds::Energy) return GameDataManager::GetEnergy().get_Value();
    return player.GetItemCount(item);
}

Price Price::Of(int item, std::int64_t count) {
    const std::int64_t owned = Balance(item);
    return {GameDataManager::GetRewardInfo(item).icon, count, owned < count, owned};
}
