#include "game/ui/popups/rewards/purse.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/shop/price.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/fly_reward.h"
#include "game/ui/popups/rewards/reward_panels.h"

std::int64_t Arriving::Follow(int item) {
    const std::int64_t whole = Balance(item);
    const int before = std::exchange(flying, FlyReward::CountFlying(item));
    const bool comes = flying > 0 || PanelManager::IsOpen<RewardPanel>();  // from which it will fly
    if (shown < 0 || whole < shown || !comes) return shown = whole;
    if (flying < before) shown += (whole - shown) * (before - flying) / before;
    return shown;
}

void Purse::Refresh() {
    const GameDataManager& player = GameDataManager::get_Instance();
    coins = arrivingCoins.Follow(ItemIds::Coins);
    gems = arrivingGems.Follow(ItemIds::Gems);
    energy = arrivingEnergy.Follow(ItemIds::Energy);
    meeples = Balance(ItemIds::Meeple);
    RegenResource& resource = GameDataManager::GetEnergy();
    mostEnergy = resource.get_Max();
    energySeconds = resource.IsFull() || resource.IsWaitingForClock() ? 0 : resource.RemainingSeconds() + 1;
    const PlayerLevelState& state = player.playerLevel;
    level = state.level;
    neededExperience = player.GetExperienceNeeded();
    experience = level == GameDataManager::maxPlayerLevel ? neededExperience : state.experience;
}
