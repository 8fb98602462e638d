#include "game/progress/activity_calendar.h"
#include "game/data/player/counter_store.h"
#include "game/framework/event_bus.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/names.h"
#include "game/progress/reward_grant.h"
#include "game/run/game_root.h"
#include "game/services/ads/remote_config.h"

#include <algorithm>
#include <limits>

static constexpr auto giftsToday = "month_card_gifts";

namespace {
struct MonthCard {
    SavedValue<int> end{"month_card_end"};                // the first day without it, as far as older versions sold it
    SavedDictionary<int, int> bought{"month_card_days"};  // how many, by the day on which it was
};
}

static void Add(int day, int days) {
    auto& bought = OnDemand<MonthCard>().bought;
    bought.Value()[day] += days;
    bought.Save();
}

// What was bought from this day on begins today.
static void BeginToday(int from) {
    auto& bought = OnDemand<MonthCard>().bought.Value();
    const int today = TrustedClock::TodayIndex();
    std::vector<std::pair<int, int>> moved;
    for (const auto& each : bought)
        if (each.first >= from && each.first != today) moved.push_back(each);
    for (const auto& [day, days] : moved) {
        bought.Remove(day);
        Add(today, days);
    }
}

// The first day without it.
static std::int64_t End() {
    BeginToday(TrustedClock::TodayIndex() + 2);  // the date was ahead
    std::int64_t end = OnDemand<MonthCard>().end;
    for (const auto& [day, days] : OnDemand<MonthCard>().bought.Value()) end = std::max<std::int64_t>(end, day) + days;
    return end;
}

void ActivityCalendar::SetUp() {
    DataTable<MonthCardRow>::Load("month_card");
    Service<TrustedClock>().onDelayEnded.Add({}, [](std::int64_t since) { BeginToday(TrustedClock::DayOf(since)); });
}

int ActivityCalendar::GetPrice() {
    const MonthCardRow& card = GetCard();
    return GameRoot::IsSwitchOn() && card.salePrice > 0 ? card.salePrice : card.price;
}

int ActivityCalendar::RemainingDays() {
    constexpr std::int64_t most = std::numeric_limits<int>::max();
    return static_cast<int>(std::clamp<std::int64_t>(End() - TrustedClock::TodayIndex(), 0, most));
}

bool ActivityCalendar::IsOpen() { return CounterStore::Get(giftsToday) < GetCard().giftsPerDay; }

void ActivityCalendar::MarkClaimed(int days) {
    Add(TrustedClock::TodayIndex(), days);
    EventBus::Send(Events::giftMonthStarted, days);
}

std::optional<Rewards> ActivityCalendar::Buy() {
    return BuyProduct({RewardEntry::Of(ItemIds::Gems, GetPrice()), {{{}, RewardKind::Privilege, monthCard, 1}}});
}

Rewards ActivityCalendar::ClaimGift() {
    if (!HasDays() || !IsOpen()) return {};
    return TakeGift(GetCard().gifts, [] { CounterStore::Add(giftsToday, 1); });
}

bool StartupFlags::AnyShown() { return GameRoot::GetSwitch() || End() > 0 || RemoteConfig::get_AdsRemoved(); }
