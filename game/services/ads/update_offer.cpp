/*
 * Finds out whether the server offers this player a newer program. CheckForUpdate passes its
 * decision to QueryUpdateInfo, whose requests share one UpdateCheck; that merges the answers and
 * calls the handler once. The draw for a partial offer is kept in the save, so asking again
 * doesn't change the result.
 */
#include "engine/base/random.h"
#include "engine/system/application.h"
#include "game/framework/app_bootstrap.h"
#include "game/online/consent.h"
#include "game/online/online_reply.h"
#include "game/services/ads/remote_config.h"

static constexpr auto anyVersion = "default";

namespace {
// An offer for our version counts; that for all others does where there is none.
struct UpdateCheck {
    // Answers still awaited. At 0 the handler has been called, and a late answer is ignored.
    int pending = 2;
    std::function<void(const JsonField& offer)> handler;
    JsonField result = {};

    void Take(const WebRequestHandle& answer, bool isOurs) {
        if (pending <= 0) return;
        --pending;
        const OnlineReply reply = OnlineReply::Parse(answer, 1);
        const JsonField offer = reply.data.Get("data");
        const bool isOffer = !reply.IsError() && !offer.Get("version").get_IsNull();
        if (isOffer) result = offer;
        // An error on our own request discards a general offer that came first, and ends the
        // waiting. Our own answer without an offer leaves the general one in force.
        if (isOurs && reply.IsError()) result = {};
        if (isOurs && (isOffer || reply.IsError())) pending = 0;
        if (pending == 0) handler(result);
    }
};
}

void RemoteConfig::QueryUpdateInfo(const std::function<void(const JsonField&)>& done, int timeoutSeconds) {
    const std::string address = Consent::Address(&AppSettingsRow::serverUrl);
    if (address.empty()) return done({});
    // Both callbacks hold the check, which keeps it alive after this function returns.
    const auto check = std::make_shared<UpdateCheck>(UpdateCheck{.handler = done});
    const auto ask = [&](const std::string& version) {
        const bool isOurs = version != anyVersion;
        HttpClient(address).Get(
            {}, "update", {{"name", App::GetSettingsName()}, {"version", version}},
            [=](const WebRequestHandle& answer) { check->Take(answer, isOurs); }, timeoutSeconds);
    };
    // Here both requests would be the same, so one is sent and one awaited.
    if (App::GetAppVersion() == anyVersion) check->pending = 1;
    else ask(App::GetAppVersion());
    ask(anyVersion);
}

void RemoteConfig::CheckForUpdate(const Offered& done, int timeoutSeconds) {
    const auto decide = [done](const JsonField& offer) {
        const std::string version = offer.Get("version").ToStringValue();
        const JsonField info = JsonUtil::Parse(offer.Get("info").ToStringValue());
        const std::string text = info.Get("text").ToStringValue();
        if (text.empty() || !AppBootstrap::IsNewer(version, Application::Version())) return done(false, "", "");
        const JsonField share = info.Get("percent");
        const int percent = share.get_IsNull() ? 100 : share.ToInt();
        SavedValue<UpdateOffer>& known = Service<RemoteConfig>().updateOffer;
        // Drawn anew only if the version or the percentage changes. At 30 percent a draw of 29 is
        // in and 30 is out; raising it to 50 draws again, even for those who were in.
        if (known.Value().version != version || known.Value().percent != percent)
            known = UpdateOffer{version, percent, Service<Random>().Range(0, 100) < percent};
        if (known.Value().isForUs) done(true, version, text);
        else done(false, "", "");
    };
    QueryUpdateInfo(decide, timeoutSeconds);
}
