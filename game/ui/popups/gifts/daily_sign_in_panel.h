#pragma once

#include "game/progress/gifts.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"

// Panels 31 and 32: the seven gifts of the week, and today's to take. The first week has a calendar of its own.
class DailySignInPanel : public BasePanel {
public:
    struct Day {
        enum class State { Taken, Today, Ahead };

        int number = 1;
        State state = State::Ahead;
        RewardCell gift;
    };
    std::vector<Day> days;  // the first six
    Day seventh;            // has a larger card
    SignInDay today;

    void OnEnter() override;
    void Refresh() override;  // midnight may come while it is open
    void OnClaimClick();      // takes today's gift, and closes

private:
    Day DayOf(int number) const;
};
