#include "game/online/switches/config_switches.h"
#include "game/framework/app_bootstrap.h"
#include "game/online/consent.h"
#include "game/online/switches/names.h"

#include <algorithm>

static ConfigSwitches& Own() { return Service<ConfigSwitches>(); }

static std::string Address() { return Consent::Address(&AppSettingsRow::serverUrl); }

// What servers say stays in the save, and travels with each copy of it, up to this size: what is heard last comes first.
// Returns whether something had to go.
template <class V>
static bool Limit(OrderedMap<std::string, V>& kept) {
    std::size_t room = 64 << 10;
    std::vector<std::string> beyond;
    for (auto each = kept.end(); each != kept.begin();) {
        --each;
        const std::size_t size = each->first.size() + ToJson(each->second).size();
        if (size > room) beyond.push_back(each->first);
        else room -= size;
    }
    for (const std::string& name : beyond) kept.Remove(name);
    return !beyond.empty();
}

// Returns whether the value is new. In any case it stands at the end now.
template <class V>
static bool Keep(OrderedMap<std::string, V>& kept, const std::string& name, const V& value) {
    const V* known = kept.Find(name);
    const bool isNew = !known || *known != value;
    kept.Remove(name);
    kept[name] = value;
    return isNew;
}

void ConfigSwitches::SetUp() {
    if (Limit(savedTable.Value())) savedTable.Save();
    if (Limit(remoteAnswers.Value())) remoteAnswers.Save();
    Fetch();
    Service<Consent>().onAgreed.Add({}, [] { Fetch(); });
}

void ConfigSwitches::Request(const std::string& path, HttpClient::Fields parameters,
                             std::function<void(const OnlineReply&)> done, int timeoutSeconds) {
    constexpr int success = 1;
    if (Address().empty()) return done(OnlineReply(success));
    parameters.insert(parameters.begin(), {{"name", App::GetSettingsName()}, {"version", App::GetAppVersion()}});
    const auto read = [=](const WebRequestHandle& handle) { done(OnlineReply::Parse(handle, success)); };
    HttpClient(Address()).Send({}, path, parameters, read, timeoutSeconds);
}

// The whole table.
void ConfigSwitches::Fetch(const std::string& name, std::function<void(const std::optional<Table>&)> done,
                           int timeoutSeconds) {
    const bool isWhole = name.empty();
    if (Address().empty() || (isWhole && Own().fetching)) {
        if (done) done({});
        return;
    }
    Own().fetching |= isWhole;
    const auto take = [=](const OnlineReply& reply) {
        const auto entries = Own().Take(reply);
        if (isWhole) Own().fetching = false;
        if (done) Guard(nullptr, "switches", [&] { done(entries); });
        if (isWhole) Own().EndFetch(entries.has_value());
    };
    Request("switches", {{"switch", name}}, take, timeoutSeconds);
}

std::optional<ConfigSwitches::Table> ConfigSwitches::Take(const OnlineReply& reply) {
    const JsonField entries = reply.data.Get("result");
    if (reply.IsError() || !entries.get_IsObject()) return {};
    Table table;
    bool isNew = false;
    entries.ForEachMember([&](const std::string&, const JsonField& each) {
        const std::string name = each.Get("name").ToStringValue(), value = each.Get("value").ToStringValue();
        if (name.empty()) return true;
        if (each.Get("kind").ToStringValue().find(Switches::keep) != std::string::npos)
            isNew |= Keep(savedTable.Value(), name, value);
        table[name] = liveTable[name] = value;
        return true;
    });
    if (Limit(savedTable.Value()) || isNew) savedTable.Save();
    return table;
}

void ConfigSwitches::EndFetch(bool success) {
    if (success && !std::exchange(fetched, true)) fullFetchSucceeded.Send();
    if (!success && !fetched && !std::exchange(hasFailed, true)) fullFetchFailed.Send();
    for (const auto& each : std::exchange(waiting, {})) Guard(nullptr, "switches", each);
}

void ConfigSwitches::EnsureFetched(std::function<void()> onDone, bool fetchIfMissing) {
    if (fetchIfMissing && !Own().fetched) Fetch();
    if (Own().fetching) Own().waiting.push_back(std::move(onDone));
    else onDone();
}

// Single switches.
bool ConfigSwitches::IsVersionSwitchOn() {
    const int version = GetLive<int>(Switches::festivalVersion);
    return version != 0 && version == AppBootstrap::GetVersionCode();
}
bool ConfigSwitches::IsVersionAtLeastSwitch() {
    const int version = GetLive<int>(Switches::seasonVersion);
    return version != 0 && AppBootstrap::GetVersionCode() >= version;
}
bool ConfigSwitches::IsVersionAtMostSwitch() {
    const int version = Get<int>(Switches::newsVersion);
    return version != 0 && AppBootstrap::GetVersionCode() <= version;
}
bool ConfigSwitches::IsCountryListed() {
    const auto countries = GetLive<std::vector<std::string>>(Switches::countries);
    return std::ranges::count(countries, App::GetCountryCode()) > 0;
}
std::string ConfigSwitches::GetSavedText() { return Get<std::string>(Switches::playerGroup); }
int ConfigSwitches::GetSavedNumber() { return Get<int>(Switches::playerNumber); }

// Questions.
static std::string AnswerKey(const std::string& right, const std::string& left) { return right + '|' + left; }

void ConfigSwitches::AskRemote(const std::string& right, const std::string& left,
                               std::function<void(std::optional<bool>)> done, int timeoutSeconds) {
    const auto take = [=](const OnlineReply& reply) {
        std::optional<bool> answer;
        if (!reply.IsError()) {
            answer = reply.data.Get("result").ToDouble() > 0;
            auto& known = Own().remoteAnswers;
            const bool isNew = Keep(known.Value(), AnswerKey(right, left), static_cast<int>(*answer));
            if (Limit(known.Value()) || isNew) known.Save();
        }
        if (done) done(answer);
    };
    Request("check", {{"right", right}, {"left", left}}, take, timeoutSeconds);
}

std::optional<bool> ConfigSwitches::GetRemoteAnswer(const std::string& right, const std::string& left) {
    const int* answer = Own().remoteAnswers.Value().Find(AnswerKey(right, left));
    return answer ? std::optional(*answer == 1) : std::nullopt;
}
bool ConfigSwitches::HasRemoteAnswer(const std::string& right, const std::string& left) {
    return GetRemoteAnswer(right, left).value_or(false);
}
