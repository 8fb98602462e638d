#include "game/online/server/request_manager.h"
#include "engine/base/clock.h"
#include "framework/json.h"
#include "game/online/consent.h"
#include "game/online/server/game_server_client.h"
#include "game/online/server/json_node.h"
#include "game/online/server/server_call.h"

void RequestManager::SetUp() {
    const auto check = [] {
        for (const ServerCaller& each : {Caller(), GameServerClient::Caller()})
            if (!each.address.empty() && !each.HasKeys())
                return Log(
                    "the game server has an address, but the game no id there, or a secret under eight characters");
    };
    if (Consent::IsGiven()) check();
    else Service<Consent>().onAgreed.Add({}, check);
}

ServerCaller RequestManager::Caller() {
    const RequestManager& own = Service<RequestManager>();
    return {.address = Consent::Address(&AppSettingsRow::gameServerUrl),
            .keys = Service<HandedDown>().gameKeys(),
            .user = {.id = own.userId, .name = "", .token = own.token},
            .seconds = std::llround(Service<Clock>().date),
            .successes = {200, 2000, 2100, 2200}};
}

// A success brings the whole answer, or what was encrypted in it.
static auto Tell(RequestManager::Done done, const std::string ServerAnswer::*what) {
    return [done = std::move(done), what](const ServerAnswer& answer) {
        if (!done) return;
        if (answer.IsOk()) done(RequestManager::Success, answer.*what);
        else done(RequestManager::Failure, answer.error);
    };
}

static JsonRef Read(const std::string& text) {
    try {
        return JsonNode::Parse(text);
    } catch (const std::exception&) {  // it is no JSON
        return JsonNull::Shared();
    }
}

void RequestManager::ConfigSync(Done done) {
    Caller().Call(ServerCalls::configSync, {"0", 0}, Tell(std::move(done), &ServerAnswer::data));
}

void RequestManager::GetGoodsList(int channel, Done done) {
    Caller().Call(ServerCalls::goodsOfChannel, {channel}, Tell(std::move(done), &ServerAnswer::data));
}

void RequestManager::GetActivities(const std::string& channel, const std::string& language, Done done) {
    Caller().Call(ServerCalls::activities, {channel, language}, Tell(std::move(done), &ServerAnswer::data));
}

void RequestManager::GetAnnouncements(const std::string& channel, const std::string& version,
                                      const std::string& language, Done done) {
    Caller().Call(ServerCalls::announcements, {channel, version, language}, Tell(std::move(done), &ServerAnswer::data));
}

void RequestManager::Login(const std::string& markId, int type, const std::string& name, const std::string& iconUrl,
                           Done done) {
    Caller().Call(ServerCalls::login, {markId, type, name, iconUrl}, [done = std::move(done)](ServerAnswer answer) {
        const JsonRef data = Read(answer.text)->GetByKey("data");
        const auto text = [&](const char* key) {
            return JsonNode::CountsAsNull(data) ? "" : JsonNode::TextOf(data->GetByKey(key)).value_or("");
        };
        const std::string id = text("userid"), token = text("tokenid");
        if (answer.IsOk() && (id.empty() || token.empty())) answer.error = ServerError(0);
        if (answer.IsOk()) Service<RequestManager>().userId = answer.data = id, Service<RequestManager>().token = token;
        Tell(done, &ServerAnswer::data)(answer);
    });
}

void RequestManager::SyncArchive(const std::string& archive, int version, Done done) {
    Caller().Call(ServerCalls::syncArchive, {archive, version}, [done = std::move(done)](ServerAnswer answer) {
        const JsonRef data = Read(answer.data);
        if (answer.IsOk() && !answer.data.empty() && !data->IsObject()) answer.error = ServerError(0);
        if (answer.IsOk()) {
            SetArchiveVersion(JsonNode::IntOf(data->GetByKey("archiveVersion")));
            answer.data = JsonNode::TextOf(data->GetByKey("archive")).value_or("");
        }
        Tell(done, &ServerAnswer::data)(answer);
    });
}

void RequestManager::Heartbeat(Done done) {
    Caller().Call(ServerCalls::heartbeat, {}, Tell(std::move(done), &ServerAnswer::text));
}

void RequestManager::SubmitFeedback(const std::string& message, const std::string& contact,
                                    const std::string& documentInfo, const std::string& appVersion,
                                    const std::string& device, const std::string& country, Done done) {
    Caller().Call(ServerCalls::feedback, {message, contact, documentInfo, appVersion, device, country},
                  Tell(std::move(done), &ServerAnswer::text));
}

void RequestManager::UploadScore(const std::string& rankingId, int score, const std::string& info,
                                 std::function<void(bool)> done) {
    Caller().Call(ServerCalls::uploadScore, {rankingId, score, info}, [done = std::move(done)](const auto& answer) {
        if (done) done(answer.IsOk());
    });
}

void RequestManager::GetUserRank(const std::string& rankingId, Done done) {
    Caller().Call(ServerCalls::userRank, {rankingId}, Tell(std::move(done), &ServerAnswer::text));
}

std::optional<std::string> RequestManager::BuildWebPageUrl(const std::string& page) {
    const ServerCaller caller = Caller();
    return caller.address.empty() ? std::nullopt : std::optional(caller.PageAddress(page));
}
