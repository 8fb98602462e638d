#include "game/ui/popups/run/reward_double_panel.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/player_controller.h"
#include "game/core/sound_manager.h"
#include "game/progress/prices.h"
#include "game/run/level_controller.h"
#include "game/save/save_store.h"
#include "game/ui/popups/rewards/names.h"
#include "game/ui/popups/run/names.h"
#include "game/ui/popups/shop/shortage.h"

// The later the chapter, the fuller the chest.
std::vector<LevelDrop> RewardDoublePanel::Draw() {
    const LevelController& run = LevelController::get_Instance();
    const float factor = run.mode == GameMode::Hard ? 1.5f : run.mode == GameMode::Heroic ? 2.0f : 1.0f;
    const float coins = Service<Random>().Range(0.9f, 1.1f) * static_cast<float>(150 + 50 * run.chapterId) * factor;
    return {{{}, LevelDrop::Coins, 0, RoundToInt(coins)}, {{}, LevelDrop::Gems, 0, 10}};
}

void RewardDoublePanel::Offer() {
    cells.clear();
    for (const LevelDrop& each : Goods()) cells.push_back(CellOf(each));
}

void RewardDoublePanel::Refresh() {
    free = WayToFree(SaveKeys::chestDoubled);
    price = Price::Of(ItemIds::Gems, GetPrice(Prices::doubleChest));
}

void RewardDoublePanel::DoubleForGems() {
    if (TakePayment(ItemIds::Gems, price.count)) Double();
}

void RewardDoublePanel::DoubleFree() {
    if (free == FreeWay::First) SaveStore::Save(SaveKeys::chestDoubled, true);
    Double();
}

void RewardDoublePanel::Double() {
    for (LevelDrop& each : LevelController::get_Instance().goods) each.count *= 2;
    SoundManager::PlaySound(Sounds::rareReward);
    CloseTop();
}

void RewardDoublePanel::OnExit() {
    for (const LevelDrop& each : Goods())
        (each.kind == LevelDrop::Coins ? Hero().experience.runCoins : Hero().gemsGained) += each.count;
    EventPanel::OnExit();
}
