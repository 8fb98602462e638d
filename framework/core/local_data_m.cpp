#include "framework/local_data_m.h"
#include "framework/core/kit.h"

namespace Brindlekit {

static std::optional<double> Number(const char* key) {
    const Json& value = TheKit().defaults.Get(key);
    return value.is_number() ? std::optional(value.get<double>()) : std::nullopt;
}

static void SetNumber(const char* key, std::optional<double> value) {
    TheKit().defaults.Set(key, value ? Json(*value) : Json());
}

LocalDataM& LocalDataM::sharedM() { return Shared<LocalDataM>(); }

std::optional<double> LocalDataM::totalAdsRevenue() const { return Number("TotalAdsRevenue"); }
void LocalDataM::setTotalAdsRevenue(std::optional<double> amount) { SetNumber("TotalAdsRevenue", amount); }
std::optional<double> LocalDataM::lastQuitAppTime() const { return Number("LastQuitAppTime"); }
void LocalDataM::setLastQuitAppTime(std::optional<double> time) { SetNumber("LastQuitAppTime", time); }

}
