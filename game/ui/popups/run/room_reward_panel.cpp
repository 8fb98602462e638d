#include "game/ui/popups/run/room_reward_panel.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/run/level_controller.h"
#include "game/save/saved_value.h"
#include "game/services/analytics.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/run/names.h"

namespace {
struct RoomRewardsTaken {
    SavedValue<int> count{"room_rewards_taken"};  // in all runs
};
}

// In endless play, larger ones follow a jump that was paid.
static bool IsHere(int id, const LevelController& run) {
    if (run.mode != GameMode::Endless) return id != Abilities::hotSoup;
    if (run.pendingJumpLevel == 0) return id >= 10001 && id < 15000;
    return run.pendingJumpLevel < 0 || (id >= 15001 && id < 20000);
}

std::vector<LevelDrop> RoomRewardPanel::Draw() {
    const LevelController& run = LevelController::get_Instance();
    std::vector<int> ids = {Abilities::hotSoup};
    if (run.met != RoomReward::Teapot) {
        const int count = run.mode == GameMode::Endless ? 6 : 5;
        ids = ItemEffects::RollChoices(count, Hero().heroKind, true, AbilityRow::RoomReward);
        std::erase_if(ids, [&](int id) { return !IsHere(id, run); });
    }
    std::vector<LevelDrop> goods;
    for (const int id : ids)
        if (const auto amount = ItemEffects::GetModeBonus(id); amount && goods.size() < 4)
            goods.push_back({{}, LevelDrop::Ability, id, 1, *amount});
    return goods;
}

void RoomRewardPanel::Offer() {
    const LevelController& run = LevelController::get_Instance();
    const bool isTeapot = run.met == RoomReward::Teapot;
    what = isTeapot ? "teapot" : "charms";
    offer = isTeapot ? Offers::teapot : run.mode == GameMode::Endless ? Offers::endlessCharms : Offers::charms;
    content->GetInChildren<RewardOfferButton>()->rewardName = offer;
    charms.clear();
    chosen = 0;
    for (const LevelDrop& each : Goods())
        if (isTeapot) health = Hero().HealingOf(static_cast<int>(each.amount));
        else charms.push_back(CellOf(each));
}

void RoomRewardPanel::Buy() {
    if (Goods().empty()) return CloseTop();
    SavedValue<int>& taken = OnDemand<RoomRewardsTaken>().count;
    const auto take = [&taken, charm = Goods().at(chosen)] {  // he may have walked on before the video began
        taken = taken + 1;
        Analytics::LogEvent("room_reward", charm.id, taken.Value());
        Give(charm);
        if (PanelManager::Top<RoomRewardPanel>()) CloseTop();
    };
    RewardVideoOffer::Start(this, offer, take, {}, fmt::format("{}, {} taken", WhereInTheRun(), taken.Value()));
}
