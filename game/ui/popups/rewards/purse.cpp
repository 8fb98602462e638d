#include "game/ui/popups/rewards/purse.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/shop/price.h"

void Purse::Refresh() {
    const GameDataManager& player = GameDataManager::get_Instance();
    coins = Balance(ItemIds::Coins);
    gems = Balance(ItemIds::Gems);
    energy = Balance(ItemIds::Energy);
    meeples = Balance(ItemIds::Meeple);
    RegenResource& resource = GameDataManager::GetEnergy();
    mostEnergy = resource.get_Max();
    energySeconds = resource.IsFull() || resource.IsWaitingForClock() ? 0 : resource.RemainingSeconds() + 1;
    const PlayerLevelState& state = player.playerLevel;
    level = state.level;
    experience = state.experience;
    neededExperience = player.GetExperienceNeeded();
}
