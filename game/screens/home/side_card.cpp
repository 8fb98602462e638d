#include "game/screens/home/side_card.h"
#include "engine/base/clock.h"
#include "game/data/player/counter_store.h"
#include "game/data/tables/number_text.h"
#include "game/online/switches/config_switches.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/gathering.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/gifts.h"
#include "game/progress/heroes/hero_joins.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/shop/notice_list.h"
#include "game/progress/shop/timed_offer.h"
#include "game/progress/tasks.h"
#include "game/run/game_root.h"
#include "game/services/analytics.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/cloud_dialogs.h"
#include "game/ui/trusted_time.h"

#include <algorithm>

static BehindCard DailyTasks() { return {.panel = PanelId::Tasks, .badge = Tasks::CountClaimable()}; }

// During a festival they have a card of their own.
static BehindCard FreeGifts(bool isFestival) {
    if (GameRoot::GetSwitch() != isFestival) return {};
    return {.panel = PanelId::FreeGifts, .badge = CountFreeGifts()};
}

static BehindCard DayGift() {
    const SignInDay day = GetSignInDay();
    return {.panel = day.isFirstWeek ? PanelId::FirstWeek : PanelId::SignIn,
            .badge = !day.isTaken,
            .shakes = !day.isTaken,
            .needsTime = true};
}

static BehindCard Gatherers() {
    const TimedSlotRecord* first = Gathering::Get(1);
    if (!first || first->state == TimedSlotRecord::Locked) return {};
    return {.panel = PanelId::Gatherers, .badge = Gathering::CountBack()};
}

static BehindCard NewHero() {
    const int hero = HeroJoins::GetNext();
    if (hero == 0) return {};
    return {.panel = hero == HeroId::Squire ? PanelId::SquireJoins : PanelId::SmithJoins,
            .badge = HeroJoins::HasNews() && HeroJoins::ComesToday(),
            .isNew = HeroJoins::HasNews() && !HeroJoins::ComesToday(),
            .needsTime = true};
}

// Developers always see them.
static BehindCard News() {
    const bool areOn = ConfigSwitches::IsVersionAtMostSwitch() || GameRoot::get_Instance().debugMode;
    if (!areOn || GameRoot::GetSwitch() || !NoticeList::CountActive()) return {};
    return {.panel = PanelId::Notices, .isNew = NoticeList::HasUnread()};
}

static BehindCard MonthCard() {
    if (!StartupFlags::AnyShown()) return {};
    const bool hasDays = ActivityCalendar::HasDays(), waits = hasDays && ActivityCalendar::IsOpen();
    return {.panel = PanelId::MonthCard,
            .badge = waits,
            .shakes = waits,
            .number = hasDays ? ActivityCalendar::RemainingDays() : 0,
            .needsTime = true};
}

static BehindCard Offer() {
    const auto product = TimedOffer::AtHome();
    if (!product) return {};
    return {.panel = TimedOffer::PanelOf(*product),
            .isNew = TimedOffer::IsNew(),
            .left = GameRoot::GetSwitch() ? "" : TimeText(TimedOffer::SecondsLeft(*product))};
}

static BehindCard TierUp() {  // for gear of the best quality
    const auto canRise = [](const Ref<EquipItem>& each) { return EquipData::GetNextTier(*each->data); };
    const TierEvent event = GetTierEvent();
    if (!event.isOn || !std::ranges::any_of(EquipData::ListItems({.quality = bestQuality}), canRise)) return {};
    return {.panel = PanelId::TierUp, .left = event.secondsLeft > 0 ? TimeText(event.secondsLeft) : ""};
}

static BehindCard Scores() {  // of endless play
    if (!HeroTrackManager::IsUnlocked() && !GameRoot::GetSwitch()) return {};
    return {.open = CloudDialogs::ShowLeaderboards};
}

static BehindCard FindBehind(SideCard::Kind kind) {
    switch (kind) {
        using enum SideCard::Kind;
        case Tasks: return DailyTasks();
        case DayGift: return ::DayGift();
        case FreeGifts: return ::FreeGifts(false);
        case Festival: return ::FreeGifts(true);
        case Gatherers: return ::Gatherers();
        case NewHero: return ::NewHero();
        case MonthCard: return ::MonthCard();
        case Offer: return ::Offer();
        case News: return ::News();
        case TierUp: return ::TierUp();
        case Scores: return ::Scores();
        default: return {};
    }
}

void SideCard::ShowFacts() {
    const double now = Service<Clock>().unscaledTime;
    if (now >= nextLook) Look(), nextLook = now + 0.5;
    Screen::ShowFacts();
}

void SideCard::Look() {
    static_cast<BehindCard&>(*this) = FindBehind(kind);
    isShown = panel || open;
    if (kind == Kind::News && isShown && CounterStore::RecordDay("news_card")) Analytics::LogEventName("news_card");
}

void SideCard::Open() {
    nextLook = 0;
    Look();  // what was behind it may just have ended
    if (open) return open();
    if (!panel) return;
    const auto push = [id = *panel] { PanelManager::PushPanel(id); };
    if (needsTime) GameUtil::RunWhenTimeSynced(*this, push);
    else push();
}
