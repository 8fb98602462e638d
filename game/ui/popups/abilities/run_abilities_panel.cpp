#include "game/ui/popups/abilities/run_abilities_panel.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/player_controller.h"
#include "game/core/sound_manager.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/item_ids.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/save/saved_value.h"
#include "game/ui/popups/abilities/names.h"
#include "game/ui/popups/rewards/names.h"
#include "game/ui/popups/rewards/reward_video_offer.h"

void RunAbilitiesPanel::OnEnter() {
    const LevelController& run = LevelController::get_Instance();
    badges.clear();
    for (const int each : run.offers) badges.push_back(ModifierCell(each));
    rooms = run.mode == GameMode::Endless ? 20 : 50;
    BasePanel::OnEnter();
}

// The farther the chapter, the fuller the chest.
void RewardDoublePanel::OnEnter() {
    static const std::map<GameMode, float> factors = {{GameMode::Hard, 1.5f}, {GameMode::Heroic, 2}};
    const LevelController& run = LevelController::get_Instance();
    const auto factor = factors.find(run.mode);
    coins = RoundToInt(Service<Random>().Range(0.9f, 1.1f) * (150 + 50 * run.chapterId) *
                       (factor == factors.end() ? 1 : factor->second));
    gems = 10;
    multiplier = 1;
    cells = {ItemCell(ItemIds::Coins, coins), ItemCell(ItemIds::Gems, gems)};
    greeting = Service<Random>().Range(1, 3);
    isFree = RewardVideoOffer::IsFree() || ActivityCalendar::HasDays() || !SavedValue<bool>(SaveKeys::chestDoubled);
    freeText = ActivityCalendar::HasDays() ? Texts::doubledByCard : Texts::doubledFree;
    BasePanel::OnEnter();
}

void RewardDoublePanel::Double() {
    const auto take = [this] {
        SavedValue<bool>(SaveKeys::chestDoubled) = true;
        multiplier = 2;
        SoundManager::PlaySound(Sounds::rareReward);
        CloseTop();
    };
    isFree ? take() : RewardVideoOffer::Start(this, Offers::lastChest, take);
}

void RewardDoublePanel::OnExit() {
    if (GameRoot::get_Instance().hero) {
        Hero().experience.runCoins += multiplier * std::exchange(coins, 0);
        Hero().gemsGained += multiplier * std::exchange(gems, 0);
    }
    BasePanel::OnExit();
}
