#include "game/online/server/game_server_client.h"
#include "engine/base/log.h"
#include "engine/system/application.h"
#include "framework/json.h"
#include "game/data/program/app_config.h"
#include "game/data/tables/localization.h"
#include "game/framework/trusted_clock.h"
#include "game/online/consent.h"
#include "game/online/server/server_call.h"

#include <fmt/format.h>

#include <algorithm>

static constexpr int patience = 1000;  // seconds, for calls that may be late
static constexpr auto done = "done", ownChannel = "d";

static constexpr std::pair<std::string_view, int> channels[] = {
    {"apple", 1},   {"facebook", 2}, {"google", 3},    {"steam", 4},   {"itch", 5},  {"gog", 6},
    {"flathub", 7}, {"snap", 8},     {"website", 100}, {"press", 101}, {"test", 102}};

int ChannelCodes::GetCode(int loginType) {
    const std::string& own = App::GetServiceSettingText();
    const std::string_view name = loginType == 1 || loginType == 2 ? channels[loginType - 1].first : own;
    const auto known = std::ranges::find(channels, name, &std::pair<std::string_view, int>::first);
    return known == std::end(channels) ? 0 : known->second;
}

ServerCaller GameServerClient::Caller(int timeoutSeconds) {
    const HandedDown& known = Service<HandedDown>();
    ServerCaller caller{.address = Consent::Address(&AppSettingsRow::gameServerUrl),
                        .keys = known.gameKeys(),
                        .user = known.user ? known.user() : HandedDown::User(),
                        .seconds = TrustedClock::NowUnixSeconds(),
                        .timeoutSeconds = timeoutSeconds};
    const JsonField section = AppConfigJson::Get("gameServer");
    if (section.get_IsNull() || section.Get("ofPublisher").ToBool()) return caller;
    caller.address = Consent::IsGiven() ? section.Get("address").ToStringValue() : "";
    caller.keys.id = section.Get("gameId").ToStringValue();
    caller.keys.secret = section.Get("gameSecret").ToStringValue();
    return caller;
}

// Whichever call it was that the server refuses: a session that it doesn't know is over.
static ReplyKind ClassifyReply(const ServerAnswer& answer) {
    switch (answer.code) {
        case -1: return ReplyKind::NetworkFailed;
        case 4001:
        case 4002:
        case 4004:
        case 4006: return ReplyKind::RequestRejected;
        case 4003:
        case 4005: break;
        default: return ReplyKind::Other;
    }
    if (const auto& tell = Service<HandedDown>().onSessionLost) tell();
    return ReplyKind::SessionRejected;
}

using Answered = std::function<void(const ServerAnswer& answer, ReplyKind kind)>;
static void Ask(const ServerCall& call, const ServerCaller::Values& own, int timeout, Answered read,
                const std::string& file = "") {
    const ServerCaller caller = GameServerClient::Caller(timeout);
    if (call.isSession && caller.user.id.empty())
        return read({.code = -1, .error = ServerError(0)}, ReplyKind::SessionRejected);
    const auto answered = [read = std::move(read)](const ServerAnswer& each) { read(each, ClassifyReply(each)); };
    caller.Call(call, own, answered, file);
}

template <class... Values>
static void Tell(const std::function<void(Values...)>& whom, const std::type_identity_t<Values>&... what) {
    if (whom) whom(what...);
}

static std::string LanguageName() {
    const std::string& language = Localization::get_Language();
    if (language != "Chinese") return language;
    return Application::Language() == "ChineseTraditional" ? "ChineseTraditional" : "ChineseSimplified";
}

void GameServerClient::RequestActivities(std::function<void(const JsonField&)> done) {
    const bool isOwn = App::GetServiceSettingText() == ownChannel;
    const std::string channel = isOwn ? "" : std::to_string(ChannelCodes::GetCode(0));
    Ask(ServerCalls::activities, {channel, LanguageName()}, 0,
        [done = std::move(done)](const ServerAnswer& answer, ReplyKind) { Tell(done, JsonUtil::Parse(answer.data)); });
}

void GameServerClient::Login(const LoginRequest& request, Text success, Text failure) {
    const int channel = ChannelCodes::GetCode(request.loginType);
    Ask(ServerCalls::login, {request.markId, channel, request.displayName, request.iconAddress}, 0,
        [=](const ServerAnswer& answer, ReplyKind) {
            const JsonField data = JsonUtil::Parse(answer.text).Get("data");
            const std::string id = data.Get("userid").ToStringValue();
            const bool isWhole = !id.empty() && !data.Get("tokenid").ToStringValue().empty();
            if (answer.IsOk() && isWhole) Tell(success, id);
            else Tell(failure, ServerError(0));
        });
}

// Two archives of the same version are told apart by a few bytes of them.
static void NoteArchive(const char* what, std::int64_t version, std::string_view bytes) {
    constexpr std::size_t from = 10'000, count = 10;
    const std::string_view sample = bytes.size() > from + count ? bytes.substr(from, count) : "";
    LogNote(fmt::format("game server: {}, version {} {:02x}", what, version, fmt::join(sample, " ")));
}

void GameServerClient::SyncArchive(const std::string& archive, std::int64_t localVersion, Text success,
                                   Failed failure) {
    Ask(ServerCalls::syncArchive, {archive, localVersion}, patience, [=](const ServerAnswer& answer, ReplyKind kind) {
        const JsonField data = JsonUtil::Parse(answer.data);
        if (!answer.IsOk() || (!answer.data.empty() && !data.get_IsObject())) return Tell(failure, kind);
        const std::string theirs = data.Get("archive").ToStringValue();
        const int version = data.Get("archiveVersion").ToInt();
        if (localVersion == 0 && version == 0) Tell(success, "0");
        else Tell(success, localVersion < version || (localVersion == 1 && version == 1) ? theirs : "");
    });
}

void GameServerClient::UploadArchiveStream(const std::string& bytes, std::int64_t version, Text success,
                                           Failed failure) {
    NoteArchive("an archive goes up", version, bytes);
    const auto read = [=](const ServerAnswer& answer, ReplyKind kind) {
        if (!answer.IsOk()) return Tell(failure, kind);
        const JsonField data = JsonUtil::Parse(answer.data);
        NoteArchive("it keeps", data.Get("archiveVersion").ToInt(), data.Get("archive").ToStringValue());
        Tell(success, ::done);
    };
    Ask(ServerCalls::uploadArchive, {version}, 0, read, bytes);
}

void GameServerClient::Heartbeat(Text success, Failed failure) {
    Ask(ServerCalls::heartbeat, {}, patience, [=](const ServerAnswer& answer, ReplyKind kind) {
        if (answer.IsOk()) Tell(success, ::done);
        else Tell(failure, kind);
    });
}

void GameServerClient::GetGoodsList(std::function<void(const std::vector<GoodsItem>&)> success,
                                    std::function<void(ReplyKind, const std::string&)> failure) {
    Ask(ServerCalls::goodsOfPlayer, {}, patience, [=](const ServerAnswer& answer, ReplyKind kind) {
        const JsonField data = JsonUtil::Parse(answer.data);
        if (!answer.IsOk() || (!answer.data.empty() && !data.get_IsArray())) return Tell(failure, kind, "");
        std::vector<GoodsItem> goods;
        data.ForEachElement([&](int, const JsonField& each) {
            goods.push_back({each.Get("id").ToStringValue(), each.Get("price").ToInt(),
                             each.Get("name").ToStringValue(), each.Get("info").ToStringValue()});
            return true;
        });
        Tell(success, goods);
    });
}

void GameServerClient::UploadScore(const std::string& rankingId, int score, const std::string& info,
                                   std::function<void(bool)> done) {
    Ask(ServerCalls::uploadScore, {rankingId, score, info}, patience,
        [done = std::move(done)](const ServerAnswer& answer, ReplyKind) { Tell(done, answer.IsOk()); });
}

void GameServerClient::GetUserRank(const std::string& rankingId,
                                   std::function<void(const std::optional<RankRecord>&)> done) {
    const std::string userId = Caller().user.id;
    Ask(ServerCalls::userRank, {rankingId}, patience, [=](const ServerAnswer& answer, ReplyKind) {
        if (!answer.IsOk()) return Tell(done, std::nullopt);
        const JsonField data = JsonUtil::Parse(answer.text).Get("data");
        Tell(done, RankRecord{data.Get("score").ToLong(), userId, data.Get("rank").ToInt()});
    });
}

std::optional<std::string> GameServerClient::BuildWebPageUrl(const std::string& page, bool withinGame) {
    const ServerCaller caller = Caller();
    if (caller.address.empty() || caller.user.id.empty()) return {};
    return caller.PageAddress(page) + (withinGame ? "&game=1" : "");
}
