#include "game/progress/shop/timed_offer.h"
#include "game/data/player/regen_resource.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/hero_joins.h"
#include "game/progress/reward_grant.h"
#include "game/progress/shop/shop_products.h"
#include "game/run/game_root.h"
#include "game/ui/panel_id.h"

using namespace ShopProductId;

static constexpr int interval = 7200, breakTime = 3600;  // seconds

namespace {
struct OfferState {
    SavedValue<int> stage{"offer_stage"};  // a product; JesterOffer + 1: this round is over
    SavedValue<int> endDay{"offer_end_day"};
    SavedValue<bool> isSeen{"offer_seen"};
};
}

static OfferState& State() { return OnDemand<OfferState>(); }

// Full when the next offer is due.
static RegenResource& Timer() {
    return RegenResourceRegistry::GetOrCreate(
        {.id = "timed_offer", .max = 1, .intervalSeconds = interval, .requiresTrustedClock = true});
}

static bool IsLeftOut(int stage) { return IsSoldOut(stage) || (stage == JesterOffer && GameRoot::GetConditionValue()); }

static void Begin(int stage) {
    while (stage <= JesterOffer && IsLeftOut(stage)) ++stage;
    State().stage = stage;
    State().isSeen = false;
    if (stage > JesterOffer) State().endDay = TrustedClock::TodayIndex();
    Timer().Drain();
}

static void GoOn() {
    constexpr int daysBetween = 2;
    const int stage = State().stage;
    if (stage < NoAdsOffer) Begin(NoAdsOffer);
    else if (stage > JesterOffer) {
        if (TrustedClock::TodayIndex() >= TrustedClock::Mended(State().endDay) + daysBetween) Begin(NoAdsOffer);
    } else if (Timer().IsFull()) Begin(stage + 1);
}

int TimedOffer::SecondsLeft(int product) {
    return product == State().stage ? std::max(Timer().RemainingSeconds() - breakTime, 0) : 0;
}

static void End(int product) { Timer().SkipTime(static_cast<float>(TimedOffer::SecondsLeft(product))); }

std::optional<int> TimedOffer::Current() {
    if (GameDataManager::GetPlayerLevel() < 2 || !TrustedClock::IsSynced()) return {};
    GoOn();
    const int stage = State().stage;
    if (stage > JesterOffer || SecondsLeft(stage) == 0) return {};
    if (!IsLeftOut(stage)) return stage;
    End(stage);  // he has got it elsewhere
    return {};
}

std::optional<int> TimedOffer::AtHome() { return HeroJoins::GetNext() ? std::nullopt : Current(); }

int TimedOffer::HeroIn(int product) {
    for (const RewardEntry& each : DataTable<ProductRow>::Need(product).privileges)
        if (const int hero = HeroOf(each)) return hero;
    return 0;
}

std::optional<Rewards> TimedOffer::Buy(int product) {
    const auto given = BuyShopProduct(product);
    if (given) End(product);
    return given;
}

PanelId TimedOffer::PanelOf(int product) {
    switch (product) {
        case LamplighterOffer: return PanelId::LamplighterOffer;
        case StargazerOffer: return PanelId::StargazerOffer;
        case JesterOffer: return PanelId::JesterOffer;
        default: return PanelId::ProductOffer;
    }
}

bool TimedOffer::IsNew() { return !State().isSeen; }
void TimedOffer::MarkSeen() { State().isSeen = true; }
