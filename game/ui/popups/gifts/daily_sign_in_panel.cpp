#include "game/ui/popups/gifts/daily_sign_in_panel.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gifts/gift_views.h"

void DailySignInPanel::OnEnter() {
    BasePanel::OnEnter();
    days.clear();  // the player may speak another language now
}

void DailySignInPanel::Refresh() {
    if (const SignInDay now = GetSignInDay(); std::exchange(today, now) == now && !days.empty()) return;
    days.clear();
    for (int number = 1; number <= 6; ++number) days.push_back(DayOf(number));
    seventh = DayOf(7);
}

DailySignInPanel::Day DailySignInPanel::DayOf(int number) const {
    Day day{number, Day::State::Ahead, GiftCell(GetDayGift(number, today.isFirstWeek))};
    if (number < today.number) day.state = Day::State::Taken;
    if (number == today.number) day.state = today.isTaken ? Day::State::Taken : Day::State::Today;
    return day;
}

void DailySignInPanel::OnClaimClick() {
    const SignInDay day = GetSignInDay();
    const Rewards given = ClaimDay();
    const int chest = ChestIn(GetDayGift(day.number, day.isFirstWeek).rewards);
    if (chest == 0) ShowGiven(given);
    if (chest == 0 || given.empty()) return CloseTop();
    PanelManager::PopTop();
    ShowChest(given, chest);
}
