/*
 * Reports what ads earn and where the player came from. uploadPoint sends each payment to
 * AppsFlyer, the publisher's server and analytics, then adds it to a stored total that starts
 * again from zero once it passes the threshold. ConversionData takes the attribution answer, keeps
 * the channel and hands the details to the server, analytics and the delegate.
 */
#include "framework/ad_manager.h"
#include "framework/analytics_manager.h"
#include "framework/core/border.h"
#include "framework/core/kit.h"
#include "framework/kr_apis_manager.h"
#include "framework/local_data_m.h"
#include "framework/platform/ad_network.h"
#include "framework/toolkit.h"
#include "framework/web/wire.h"

#include <fmt/format.h>

#include <cstdlib>

namespace Brindlekit {

// Banner, interstitial, video, ad of the start, rewarded interstitial. The servers know them so, oddities included.
static const char* EventOf(int adType) {
    static constexpr const char* events[] = {"korvane_adshow_banner", "korvane_adshow_page",
                                             "key：korvane_adshow_video", "korvane_adshow_other",
                                             "korvane_adshow_pagevideo"};
    // Types 0 to 4 pick by position, so 4 gives korvane_adshow_pagevideo. A type outside that
    // range counts as other.
    return adType >= 0 && adType < 5 ? events[adType] : "korvane_adshow_other";
}

void AdManager::uploadPoint(const AdValue& paid, int adType, const std::string& unitId, const std::string& network) {
    LogDebug(fmt::format("Korvane-{} of {} has earned {:g} {}", unitId, network, paid.value, paid.currencyCode));
    AnalyticsManager::appsFlyerCustomEventWithKey(
        EventOf(adType), WriteJson({{"event_revenue", paid.value}, {"event_revenue_currency", paid.currencyCode}}));
    Json record = {{"content", unitId},
                   {"precisionType", paid.precision},
                   {"adNetwork", network},
                   {"value", paid.value},
                   {"currency", paid.currencyCode}};
    KRApisManager::sharedManager().dataReportWithEventName("adshow", unitId, "广告展示",
                                                           {{"adtype", adType}, {"revenue", paid.value}});
    // Takes record by reference, so each report sends the value it holds at that moment: first
    // this payment, later the total.
    const auto report = [&](const char* event) { AnalyticsManager::customEventWithKey(event, WriteJson(record)); };
    report("Ad_Impression_Revenue");

    LocalDataM& local = LocalDataM::sharedM();
    // With 0.008 stored and 0.004 paid the total is 0.012. That is over 0.01, so the extra event
    // is sent and 0 is stored. From 0.005 and 0.002 comes 0.007, which is just kept.
    const float total = static_cast<float>(local.totalAdsRevenue().value_or(0)) + static_cast<float>(paid.value);
    double kept = std::atof(fmt::format("{:.7g}", total).c_str());  // 0.009, where the float itself is a little less
    record["value"] = kept;
    report("Total_Ads_Revenue");
    // Both sides are floats. Compared with a double, a float total of 0.1 would already be over a
    // threshold of 0.1, because it is a little more.
    if (total > static_cast<float>(local.totalAdsRevenueOverPoint)) {
        report("Total_Ads_Revenue_001");
        // What lies above the threshold isn't carried over into the next total.
        kept = 0;
    }
    local.setTotalAdsRevenue(kept);
}

void AdManager::ConversionData(const Json& data) {
    const auto text = [&](const char* key) { return TextIn(data, key); };
    const std::string status = text("af_status"), source = text("media_source");
    std::string channel;
    if (status == "Non-organic") channel = source;
    if (status == "Organic") channel = "自然安装";
    // Organic installs are stored under the status word, while the event below sends the Chinese
    // name. For others the media source is used in both places. An unknown status or an empty
    // source leaves the stored channel as it was.
    if (const std::string kept = status == "Organic" ? status : channel; !kept.empty())
        TheKit().defaults.Set("channel", kept);
    LogDebug("Korvane-" + status + " " + source + " " + text("campaign"));

    KRApisManager& api = KRApisManager::sharedManager();
    api.configAFConversionDataWithadInfo(KRAdInfo{.mediasource = source,
                                                  .campaign = text("campaign"),
                                                  .campaignid = text("campaign_id"),
                                                  .installtime = text("install_time"),
                                                  .adsetid = text("adset_id"),
                                                  .ad = text("ad"),
                                                  .adid = text("ad_id"),
                                                  .af_data = data});
    const std::string all = WriteJson(data, 2);
    AnalyticsManager::customEventWithKey("channel", WriteJson({{"channel", channel}}));
    AnalyticsManager::appsFlyerCustomEventWithKey("conversionData", all);
    if (!TheKit().options.goesOn)
        WhenAllowed("conversionData",
                    [&api] { api.dataReportWithEventName("conversionData", "", "AF ConversionData Success"); });
    // The delegate gets the same text as the AppsFlyer event, with the fields not picked out
    // above.
    Tell(delegate, &AdManagerDelegate::appsFlyerTrackerDataWithJsonStr, all);
}

}
