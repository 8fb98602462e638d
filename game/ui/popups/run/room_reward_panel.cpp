#include "game/ui/popups/run/room_reward_panel.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/data/tables/localization.h"
#include "game/data/tables/number_text.h"
#include "game/run/level_controller.h"
#include "game/services/analytics.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/run/names.h"

void RoomRewardPanel::Offer() {
    const LevelController& run = LevelController::get_Instance();
    const bool isTeapot = run.met == RoomReward::Teapot;
    what = isTeapot ? "teapot" : "charms";
    offer = isTeapot ? Offers::teapot : run.mode == GameMode::Endless ? Offers::endlessCharms : Offers::charms;
    content->GetInChildren<RewardOfferButton>()->rewardName = offer;
    charms.clear();
    gains.clear();
    chosen = 0;
    if (!isTeapot) return AddCharms();
    health = static_cast<int>(ItemEffects::GetModeBonus(Abilities::hotSoup).value_or(0));
    gains = {{Abilities::hotSoup, static_cast<float>(health)}};
}

// In endless play, larger ones follow a jump that was paid.
static bool IsHere(int id, const LevelController& run) {
    if (run.mode != GameMode::Endless) return id != Abilities::hotSoup;
    if (run.pendingJumpLevel == 0) return id >= 10001 && id < 15000;
    return run.pendingJumpLevel < 0 || (id >= 15001 && id < 20000);
}

void RoomRewardPanel::AddCharms() {
    const LevelController& run = LevelController::get_Instance();
    const bool isEndless = run.mode == GameMode::Endless;
    for (const int id : ItemEffects::RollChoices(isEndless ? 6 : 5, Hero().heroKind, true, AbilityRow::RoomReward)) {
        const auto amount = ItemEffects::GetModeBonus(id);
        if (!IsHere(id, run) || !amount || charms.size() == 4) continue;
        RewardCell cell = AbilityCell(id);
        cell.about = Localization::Fill(fmt::format("ability_text_{}", id),
                                        *amount < 1 ? PercentText(*amount) : NumberText(*amount));
        charms.push_back(cell);
        gains.push_back({id, *amount});
    }
}

void RoomRewardPanel::Buy() {
    if (gains.empty()) return CloseTop();
    const auto take = [this] {
        const Gain gain = gains.at(chosen);
        Analytics::LogEvent("room_reward", gain.id);
        ItemEffects::Apply(gain.id, gain.amount);
        CloseTop();
    };
    RewardVideoOffer::Start(this, offer, take, {}, WhereInTheRun());
}
