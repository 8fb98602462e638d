#pragma once

#include "game/data/player/regen_resource.h"
#include "game/progress/level_records.h"
#include "game/progress/rewards.h"

// Heroes who look for things while nobody plays. Every finished chapter has a place where one of them can go.
class Gathering {
public:
    static constexpr int sendsADay = 3;  // to each place

    static TimedSlotRecord* Get(int place);                     // as it stands now; null when there is no such place
    static RegenResource& TimeOf(const TimedSlotRecord& slot);  // full when whoever went there is back
    static int SendsLeft(int place);                            // today
    static bool IsOut(int hero);                                // until his finds are unpacked
    static int CountBack();                                     // who have finds that nobody has unpacked

    // Whole operations. Nothing happens when they are not possible.
    static bool Send(int place, int hero);
    static Rewards Unpack(int place);     // what he brought, already given
    static int CallBackPrice(int place);  // gems
    static bool CallBack(int place);      // at once
};
