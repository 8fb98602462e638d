#include "game/progress/activity_calendar.h"
#include "game/data/player/counter_store.h"
#include "game/framework/event_bus.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/names.h"
#include "game/progress/reward_grant.h"
#include "game/run/game_root.h"
#include "game/services/ads/remote_config.h"

static constexpr auto giftsToday = "month_card_gifts";

namespace {
struct MonthCard {
    SavedValue<int> end{"month_card_end"};  // the first day without it
};
}

static SavedValue<int>& End() { return OnDemand<MonthCard>().end; }

int ActivityCalendar::GetPrice() {
    const MonthCardRow& card = GetCard();
    return GameRoot::IsSwitchOn() && card.salePrice > 0 ? card.salePrice : card.price;
}

int ActivityCalendar::RemainingDays() { return std::max(End() - TrustedClock::TodayIndex(), 0); }

bool ActivityCalendar::IsOpen() { return CounterStore::Get(giftsToday) < GetCard().giftsPerDay; }

void ActivityCalendar::MarkClaimed(int days) {
    End() = TrustedClock::TodayIndex() + RemainingDays() + days;
    EventBus::Send(Events::giftMonthStarted, days);
}

std::optional<Rewards> ActivityCalendar::Buy() {
    return BuyProduct({{{}, RewardKind::Gems, 0, GetPrice()}, {{{}, RewardKind::Privilege, monthCard, 1}}});
}

Rewards ActivityCalendar::ClaimGift() {
    if (!HasDays() || !IsOpen()) return {};
    CounterStore::Add(giftsToday, 1);
    return GrantRewards(GetCard().gifts);
}

bool StartupFlags::AnyShown() { return GameRoot::GetSwitch() || End() > 0 || RemoteConfig::get_AdsRemoved(); }
