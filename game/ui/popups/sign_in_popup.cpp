#include "game/ui/popups/sign_in_popup.h"
#include "game/data/player/counter_store.h"
#include "game/progress/reward_grant.h"

constexpr auto signIns = "sign_ins";

void SignInPopup::Refresh() {
    const int today = CounterStore::NextDayIndex(signIns);
    canClaim = today > 0 && today <= std::ssize(days);
    for (int i = 0; i < std::ssize(days); ++i) {
        const RewardCell cell = CellsOf(days[i].rewards).at(0);
        days[i] = {i + 1,         days[i].rewards, cell.icon, cell.count, i < CounterStore::DaysRecorded(signIns),
                   i + 1 == today};
    }
}

void SignInPopup::Claim() {
    if (canClaim && CounterStore::RecordDay(signIns))
        GrantRewards(days.at(CounterStore::DaysRecorded(signIns) - 1).rewards);
    CloseTop();
}
