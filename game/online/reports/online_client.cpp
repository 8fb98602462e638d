#include "game/online/reports/online_client.h"
#include "engine/system/application.h"
#include "framework/json.h"
#include "game/data/program/resource_version.h"
#include "game/framework/app_bootstrap.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"
#include "game/online/consent.h"
#include "game/online/handed_down.h"
#include "game/online/reports/pending_record_queue.h"

#include <fmt/format.h>

#include <algorithm>

static constexpr float heartbeatSeconds = 60, uploadSeconds = 120, registrationSeconds = 20;
static constexpr int batchSize = 20, registrations = 6, callSeconds = 60, querySeconds = 20;

static OnlineClient& Client() { return Service<OnlineClient>(); }
static float Now() { return PerFrameCallbacker::GetRealtimeSeconds(); }
static std::string TimeText() { return std::to_string(TrustedClock::NowUnixMs()); }
static HttpClient Server() { return HttpClient(Consent::Address(&AppSettingsRow::reportUrl)); }
static HttpClient::Fields FieldsOf(const OnlineClient::Parameters& parameters) {
    return {parameters.begin(), parameters.end()};
}

void OnlineClient::SetUp() {
    queryTag = App::GetServiceSettingText();
    Service<PerFrameCallbacker>().onFrame.Add({}, [this] { Tick(); });
}

bool OnlineClient::IsEnabled() { return Client().enabled && !Server().baseUrl.empty(); }

// Before the first record, or in the first frame after the player has agreed.
void OnlineClient::Begin() {
    if (std::exchange(hasBegun, true)) return;
    if (!App::GetSavedFlag()) {  // the save was brought back, and so was what waits in it
        PendingRecordQueue::Clear();
        App::SetSavedFlag();
    }
    PendingRecordQueue::SetUp();
    isUploadDue = true;
    if (!Service<Application>().settings.goesOn) Post("launch", {{"version", Application::Version()}});
}

void OnlineClient::Tick() {
    if (!IsEnabled()) return;
    Begin();
    const float now = Now();
    if (now - lastHeartbeat >= heartbeatSeconds) {
        lastHeartbeat = now;
        Post("heartbeat", Record::object());
    }
    if (now - lastUpload >= uploadSeconds) {
        lastUpload = now;
        isUploadDue = true;
    }
    if (HasUserId() && isUploadDue) Upload();
    if (!HasUserId() && registrationsLeft > 0 && now >= nextRegistration) Register();
}

// Signatures.
std::string OnlineClient::ApplicationId() {
    const std::string &key = App::GetSdkSettings().applicationKey, &version = App::GetAppVersion();
    return key + ".lumbrook" + (version.empty() || version == "default" ? "" : '.' + version);
}

std::string OnlineClient::Sign(std::string text, const std::string& timestamp) {
    const std::string id = ApplicationId();
    const auto chosen = [&](std::size_t fromEnd) {
        const std::size_t digit = timestamp.at(timestamp.size() - fromEnd) - '0';
        return id[std::min(digit, id.size() - 1)];
    };
    const auto hide = [&](std::size_t place, char character) { text.insert(place, 1, character); };
    hide(std::min<std::size_t>(3, text.size()), chosen(3));
    hide(text.size() - std::min<std::size_t>(5, text.size()), chosen(2));
    hide(text.size() - std::min<std::size_t>(11, text.size()), chosen(1));
    return AppBootstrap::Md5Hex(text);
}

std::string OnlineClient::Sign(const Parameters& parameters) {
    std::string text;
    for (const auto& [key, value] : parameters) text += value;
    return Sign(text, parameters.at("time"));
}

OnlineClient::Parameters OnlineClient::SignedUser() {
    const std::string id = ApplicationId(), time = TimeText(), user = Client().userId;
    return {{"application", id}, {"time", time}, {"user", user}, {"sign", Sign(id + time + user, time)}};
}

// Registration: once there is a network, and again 20 s after a failure, six times at most.
void OnlineClient::OnAttributionReport(const std::string& install) {
    if (!JsonUtil::Parse(install).get_IsObject()) return;
    Client().attribution = install;
    Client().registrationsLeft = registrations;
    Client().nextRegistration = 0;
}

static std::string ReadFirst(const JsonField& fields, std::initializer_list<const char*> keys) {
    for (const char* key : keys)
        if (const std::string text = fields.Get(key).ToStringValue(); !text.empty() && text != "null") return text;
    return "";
}

OnlineClient::Parameters OnlineClient::DescribeInstall() const {
    const JsonField install = JsonUtil::Parse(attribution);
    const bool cameByItself = ReadFirst(install, {"af_status"}) == "Organic";
    Parameters all = {{"adset", ReadFirst(install, {"adset", "af_adset"})},
                      {"site", ReadFirst(install, {"site_id", "af_siteid"})},
                      {"application", ApplicationId()},
                      {"device", cameByItself ? App::GetStoredDeviceId() : App::GetUserId()},
                      {"game", "lumbrook"},
                      {"language", Application::Language()},
                      {"model", Application::DeviceModel()},
                      {"network", "local"},
                      {"system", Application::SystemText()},
                      {"system_version", fmt::to_string(App::GetOsVersionNumber())},
                      {"time", TimeText()},
                      {"version", Application::Version()}};
    for (const char* key : {"media_source", "campaign", "campaign_id", "install_time", "adset_id", "ad", "ad_id"})
        all[key] = ReadFirst(install, {key});
    all["sign"] = Sign(all);
    return all;
}

void OnlineClient::Register() {
    if (!IsEnabled() || HasUserId() || isBusy) return;
    nextRegistration = Now() + registrationSeconds;
    if (!Application::IsOnline()) return;
    isBusy = true;
    --registrationsLeft;
    const auto answer = [this](const WebRequestHandle& handle) {
        isBusy = false;
        nextRegistration = Now() + registrationSeconds;
        const OnlineReply reply = OnlineReply::Parse(handle, 0);
        const std::string id = reply.IsError() ? "" : reply.data.Get("user").ToStringValue();
        lastReplies.insert_or_assign("register", reply);
        if (id.empty()) return ReportFailure("register", reply);
        userId = id;
        lastUpload = Now();
        isUploadDue = true;
    };
    Server().Send({}, "register", FieldsOf(DescribeInstall()), answer, callSeconds);
}

// Upload: one batch after the other while there are full ones, then every two minutes. One that fails twice waits for the
// next time. The records of one that is refused go one by one, and those that are refused again are dropped.
void OnlineClient::Upload() {
    if (!IsEnabled() || !HasUserId() || isBusy) return;
    isUploadDue = false;
    PendingRecordQueue::Refill();
    const int count = std::min(PendingRecordQueue::Count(), singles > 0 ? 1 : batchSize);
    if (count == 0 || !Application::IsOnline()) return;
    isBusy = true;
    const auto first = PendingRecordQueue::Records().begin();
    Parameters parameters = SignedUser();
    parameters["data"] = fmt::format("[{}]", fmt::join(first, first + count, ","));
    const auto answer = [=, this](const WebRequestHandle& handle) { OnUploaded(OnlineReply::Parse(handle, 0), count); };
    Server().Send({}, "records", FieldsOf(parameters), answer, callSeconds);
}

// False when the server refuses the caller instead: then all records may still be good.
static bool AreRecordsRefused(const OnlineReply& reply) { return reply.IsRefusal() && reply.code / 10 != 1013; }

void OnlineClient::OnUploaded(const OnlineReply& reply, int count) {
    isBusy = false;
    lastReplies.insert_or_assign("upload", reply);
    const bool isRefused = AreRecordsRefused(reply);
    if (reply.IsError()) ReportFailure("upload", reply);
    if (reply.IsError() && !isRefused) {
        isUploadDue = isSecondTry = !isSecondTry;
    } else if (isRefused && count > 1) {
        singles = count;
        isUploadDue = true;
    } else {
        PendingRecordQueue::RemoveFirst(count);
        isSecondTry = false;
        isUploadDue = singles > 0 || count == batchSize;
        singles = std::max(singles - 1, 0);
    }
}

float OnlineClient::SecondsUntilUpload() { return std::max(0.0f, Client().lastUpload + uploadSeconds - Now()); }

void OnlineClient::ReportFailure(const std::string& call, const OnlineReply& reply) {
    const std::string text =
        fmt::format("{} {}: {} records and {} files wait, {} {:.100}", Application::SystemText(), call,
                    PendingRecordQueue::Count(), PendingRecordQueue::FileCount(), reply.code, reply.message);
    if (const auto& log = Service<HandedDown>().logEvent) log("report_failed", text);
}

// Questions.
void OnlineClient::FetchUserValue(std::function<void(const std::optional<std::string>&)> done) {
    if (!IsEnabled() || !HasUserId()) return done({});
    const auto answer = [done](const WebRequestHandle& handle) {
        const OnlineReply reply = OnlineReply::Parse(handle, 0);
        done(reply.IsError() ? std::nullopt : std::optional(reply.data.Get("value").ToStringValue()));
    };
    Server().PostQuery({}, "value", FormText(FieldsOf(SignedUser())), answer);
}

void OnlineClient::SendQuery(const std::string& key, std::function<void(const QueryResult&)> done) {
    if (!IsEnabled()) return done({});
    const std::string id = ApplicationId(), time = TimeText(), kind = "data";
    const std::string resources = std::to_string(ResourceVersion::get_Current().major);
    const HttpClient::Fields query = {{"kind", kind},
                                      {"application", id},
                                      {"tag", GetQueryTag()},
                                      {"time", time},
                                      {"key", key},
                                      {"resources", resources},
                                      {"sign", Sign(id + time + key + resources + kind, time)}};
    const auto answer = [=](const WebRequestHandle& handle) {
        CheckQueryReply(OnlineReply::Parse(handle, 0), time, done);
    };
    Server().PostQuery({}, "query", FormText(query), answer, querySeconds);
}

void OnlineClient::CheckQueryReply(const OnlineReply& reply, const std::string& timestamp,
                                   const std::function<void(const QueryResult&)>& done) {
    if (reply.networkFailed) return done({});
    const std::string text = reply.data.Get("text").ToStringValue();
    QueryResult result{.code = QueryResult::Refused, .data = JsonUtil::Parse(text)};
    if (!reply.IsError() && !text.empty()) {
        const bool isGenuine =
            Sign(ApplicationId() + timestamp + text, timestamp) == reply.data.Get("sign").ToStringValue();
        result.code = isGenuine ? QueryResult::Genuine : QueryResult::WrongSignature;
        if (isGenuine) result.text = text, result.timestamp = timestamp;
    } else if (reply.message.find("expired") != std::string::npos) {
        result.code = QueryResult::Expired;
    } else if (reply.code == 10131) {
        result.code = QueryResult::Outdated;
    } else if (reply.code == 10132) {
        result.code = QueryResult::Unknown;
    }
    done(result);
}

// Reports. No two have the same time, unless somebody has put the clock back.
void OnlineClient::Post(const std::string& event, Record record) {
    if (!IsEnabled()) return;
    OnlineClient& client = Client();
    client.Begin();
    const std::int64_t now = TrustedClock::NowUnixMs(), ahead = client.lastRecord - now;
    client.lastRecord = ahead >= 0 && ahead < 60'000 ? now + ahead + 1 : now;
    record["event"] = event;
    record["time"] = client.lastRecord.Value();
    PendingRecordQueue::Enqueue(record.dump(-1, ' ', false, Record::error_handler_t::replace));
}

void OnlineClient::ReportEvent(const std::string& name, const std::vector<std::string>& texts) {
    const auto& count = Service<HandedDown>().days;
    const HandedDown::Days days = count ? count() : HandedDown::Days();
    Record record = {{"name", name},
                     {"days", days.sinceFirst},
                     {"days_played", days.played},
                     {"minutes", static_cast<int>(PerFrameCallbacker::get_PlayTimeSeconds()) / 60}};
    for (std::size_t i = 0; i < std::min<std::size_t>(texts.size(), 5); ++i)
        record[fmt::format("text{}", i + 1)] = texts[i];
    Post("event", record);
}

void OnlineClient::ReportTexts(const std::string& first, const std::string& second,
                               const std::optional<std::string>& third) {
    Record record = {{"first", first}, {"second", second}};
    if (third) record["third"] = *third;
    Post("texts", record);
}

void OnlineClient::PostValue(const std::string& adFormat, const std::string& placement, int value) {
    if (!adFormat.empty()) Post("ad_available", {{"placement", placement}, {"format", adFormat}, {"value", value}});
}

void OnlineClient::ReportAd(const std::string& event, const AdEventRecord& ad) {
    if (ad.format.empty()) return;
    Post(event, {{"placement", ad.placement},
                 {"unit", ad.unit},
                 {"system", Application::SystemText()},
                 {"format", ad.format},
                 {"kind", ad.kind},
                 {"network", ad.network},
                 {"count", ad.count}});
}
