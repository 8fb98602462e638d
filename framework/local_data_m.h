#pragma once

#include "framework/json.h"

namespace Brindlekit {

// What several managers know. Only the first two outlive the program.
class BRINDLEKIT LocalDataM {
public:
    static LocalDataM& sharedM();

    std::optional<double> totalAdsRevenue() const;
    void setTotalAdsRevenue(std::optional<double> amount);
    std::optional<double> lastQuitAppTime() const;  // seconds since 1970
    void setLastQuitAppTime(std::optional<double> time);

    bool needDebugLog = false;
    double totalAdsRevenueOverPoint = 0;  // a total above it is reported, and begins again

    // What the publisher's web service says of the player; null until then.
    Json isrealname, isadult, canbuy, timelimitMins, surplusTimelimitMins, islimithour, moneylimit, moneylimittotal;
};

}
