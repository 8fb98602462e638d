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
    SavedDictionary<int, int> bought{"month_card_days"};  // how many days, by the day of the purchase
};
}

static void Add(int day, int days) {
    auto& bought = OnDemand<MonthCard>().bought;
    bought.Value()[day] += days;
    bought.Save();
}

// A wrong date may have changed the days on which it was bought.
static void MendCard(const std::function<bool(int& day)>& mend) {
    auto& bought = OnDemand<MonthCard>().bought;
    OrderedMap<int, int> mended;
    bool isOther = false;
    for (const auto& each : bought.Value()) {
        int day = each.first;
        isOther |= mend(day);
        mended[day] += each.second;
    }
    if (isOther) bought = std::move(mended);
}

// Afterwards as many days are left as before.
static void PutRight(const TimeShift& shift) {
    const int today = TrustedClock::TodayIndex(), since = TrustedClock::DayOf(shift.since);
    const int by = today - TrustedClock::DayOf(TrustedClock::PlayerMs() - shift.by);
    MendCard([=](int& day) {
        if (by <= 0 || day < since) return false;
        day = std::min(day + by, today);
        return true;
    });
}

// The first day without it.
static std::int64_t End() {
    MendCard(TrustedClock::Mend);
    std::int64_t end = OnDemand<MonthCard>().end;
    for (const auto& [day, days] : OnDemand<MonthCard>().bought.Value()) end = std::max<std::int64_t>(end, day) + days;
    return end;
}

void ActivityCalendar::SetUp() {
    DataTable<MonthCardRow>::Load("month_card");
    Service<TrustedClock>().onPutRight.Add({}, PutRight);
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
