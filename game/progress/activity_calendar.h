#pragma once

#include "game/data/tables/data_table.h"
#include "game/progress/rewards.h"

#include <optional>

constexpr int monthCard = 115;  // the privilege that starts it, or adds to its days

struct MonthCardRow : ConfigRow {  // tables/month_card.json has one
    static constexpr int needed = 1;

    int days = 30;
    int price = 0, salePrice = 0;  // gems; no sale: 0
    int giftsPerDay = 1;
    int energy = 40;        // that the player has room for, while it lasts
    Rewards atOnce, gifts;  // each time it starts or goes on; every day
};

// The month card: a gift on each of its days, and room for more energy.
class ActivityCalendar {
public:
    static void SetUp();
    static const MonthCardRow& GetCard() { return DataTable<MonthCardRow>::Need(1); }

    static int GetPrice();  // now

    static int RemainingDays();  // with today; 0: there is none
    static bool HasDays() { return RemainingDays() > 0; }
    static bool IsOpen();  // today's gift has not been taken

    static void MarkClaimed(int days);  // starts it or adds days to it; GrantRewards gives what comes with it
    static std::optional<Rewards> Buy();
    static Rewards ClaimGift();  // none when there is none to take
};

namespace StartupFlags {
// Whoever has had a month card once, or has bought the ads away, finds it at the edge of the home screen; during a festival
// everybody does.
bool AnyShown();
}
