#include "game/data/program/app.h"
#include "game/data/program/resource_version.h"
#include "game/framework/app_bootstrap.h"
#include "game/online/reports/online_client.h"

void AppBootstrap::CheckResourceVersion(const std::function<void(int result, const ResponseInfo* newer)>& done) {
    enum Result { NoAnswer, Accepted, NotAccepted };
    const std::string name = App::GetSettingsName(), version = ResourceVersion::get_Current().text;
    if (name.empty() || !ResourceVersion::get_Current().HasVersion()) return done(NotAccepted, nullptr);
    if (SavedValue<std::string>("accepted_data").Value() == version) return done(Accepted, nullptr);
    OnlineClient::SendQuery(fmt::format("data_{}_{}", name, version), [=](const QueryResult& answer) {
        if (answer.code == QueryResult::NoAnswer) return done(NoAnswer, nullptr);
        if (answer.code == QueryResult::Genuine) {
            SavedValue<std::string>("accepted_data") = version;
            return done(Accepted, nullptr);
        }
        const auto text = [&](const char* key) { return answer.data.Get(key).ToStringValue(); };
        const ResponseInfo newer{text("version"), text("address"), text("text")};
        done(NotAccepted, newer.text1.empty() || newer.text2.empty() ? nullptr : &newer);
    });
}
