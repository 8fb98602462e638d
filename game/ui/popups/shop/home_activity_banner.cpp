#include "game/ui/popups/shop/home_activity_banner.h"
#include "game/combat/hero/player_controller.h"
#include "game/data/tables/localization.h"
#include "game/progress/activity_calendar.h"
#include "game/run/game_root.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/reward_cell_view.h"
#include "game/ui/popups/shop/names.h"
#include "game/ui/popups/shop/shortage.h"
#include "game/ui/toast.h"
#include "game/ui/trusted_time.h"

void HomeActivityBanner::Refresh() {
    const MonthCardRow& card = ActivityCalendar::GetCard();
    constexpr int fewDays = 10;
    remainingDays = ActivityCalendar::RemainingDays();
    claimedToday = !ActivityCalendar::IsOpen();
    if (remainingDays == 0) mode = Mode::Offer;
    else mode = claimedToday && remainingDays <= fewDays ? Mode::Extend : Mode::Gift;
    energy = card.energy;
    atOnce = CellsOf(card.atOnce);
    gifts = CellsOf(card.gifts);
    price = Price::Of(ItemIds::Gems, ActivityCalendar::GetPrice());
    formerPrice = price.count < card.price ? card.price : 0;
}

// What it holds flies home from the list that shows it.
static void Leave(GameObject& list) {
    FlyHome(list);
    BasePanel::CloseTop();
}

void HomeActivityBanner::Claim() {
    GameUtil::RunWhenTimeSynced(*this, [this] {
        if (!ActivityCalendar::ClaimGift().empty()) Leave(*content->Find("Today"));
    });
}

void HomeActivityBanner::Activate() {
    if (price.isDear) return ShowShortage(ItemIds::Gems);
    if (!ActivityCalendar::Buy()) return;
    const bool isInRun = bool(GameRoot::get_Instance().hero);          // where a stranger's panel comes back
    const bool isSaidByGift = !isInRun && ActivityCalendar::IsOpen();  // which opens at home
    if (!isSaidByGift)
        PanelManager::ShowToast(Localization::Get(Texts::monthCardStarted), Toast::Loud,
                                isInRun ? Toast::belowCard : Toast::aboveCard);
    Leave(*content->Find("AtOnce"));
}
