#include "tools/local_server/publisher_server.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <algorithm>
#include <chrono>
#include <cmath>

using Json = PublisherServer::Json;

// The codes that the games know.
enum { Fine = 200, WrongNonce = 4001, WrongTime, WrongSignature, WrongGame, WrongToken };
static constexpr double patience = 300;  // seconds by which a clock may be wrong

struct PublisherServer::Call {
    Json (PublisherServer::*answer)(const Json&) = &PublisherServer::Tell;
    const char* content = "";  // what Tell tells
    bool isSession = false;
    Key key = Key::None;
    bool isSigned = true;
};

const std::map<std::string, PublisherServer::Call> PublisherServer::calls = {
    {"/api/CheckParameter", {.isSigned = false}},
    {"/api/app/DataReport/DataReport", {.isSigned = false}},
    {"/api/Activity/GetActivitiesWithChannel", {.content = "activities", .key = Key::Secret}},
    {"/api/Anoncement/GameAnoncementsWithChannel", {.content = "announcements", .key = Key::Secret}},
    {"/api/Config/Sync", {.content = "config", .key = Key::Secret}},
    {"/api/Config/Serverinfo", {.content = "serverInfo", .key = Key::Session}},
    {"/api/Goods/List", {.content = "goods", .key = Key::Session}},
    {"/api/Feedback/Submit", {}},
    {"/api/Feedback/AddExtraData", {}},
    {"/api/User/Login", {.answer = &PublisherServer::Login}},
    {"/api/User/Sync", {.answer = &PublisherServer::Sync, .isSession = true, .key = Key::Session}},
    {"/api/User/SyncStream", {.answer = &PublisherServer::Sync, .isSession = true, .key = Key::Session}},
    {"/api/User/Heartbeat", {.isSession = true}},
    {"/api/User/Leaderboard", {.answer = &PublisherServer::Leaderboard, .isSession = true}},
    {"/api/User/UploadScore", {.answer = &PublisherServer::UploadScore, .isSession = true}},
    {"/api/User/GetUserRank", {.answer = &PublisherServer::GetUserRank, .isSession = true}},
    {"/api/Login/QueryUserState", {.content = "userState", .isSession = true, .key = Key::Session}},
    {"/api/Gamekeyinfo/Upload", {.isSession = true}},
};

static std::string TextOf(const Json& value) { return value.is_string() ? value.get<std::string>() : value.dump(); }
static std::string TextIn(const Json& fields, const char* key) {
    return fields.contains(key) ? TextOf(fields[key]) : "";
}

// Signatures. Texts are sorted by their UTF-16 units, where an emoji comes before "！".
static std::u16string Units(const std::string& text) {
    std::u16string units;
    for (std::size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i]);
        const int more = first < 0x80 ? 0 : first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
        std::uint32_t sign = more == 0 ? first : first & (0x3F >> more);
        for (int j = 1; j <= more && i + j < text.size(); ++j) sign = sign << 6 | (text[i + j] & 0x3F);
        i += 1 + more;
        if (sign >= 0x10000) {
            units += static_cast<char16_t>(0xD7C0 + (sign >> 10));
            sign = 0xDC00 + (sign & 0x3FF);
        }
        units += static_cast<char16_t>(sign);
    }
    return units;
}

static std::string SignatureOf(const Json& fields, const std::string& secret) {
    std::vector<std::string> values = {secret};
    for (const auto& [key, value] : fields.items())
        if (key != "sign") values.push_back(TextOf(value));
    std::ranges::sort(values, {}, Units);
    const std::string text = fmt::format("{}", fmt::join(values, "&"));
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(text.data(), text.size(), digest, &size, EVP_md5(), nullptr);
    return fmt::format("{:02X}", fmt::join(digest, digest + size, ""));
}

// The fields of a form. Its file counts as one, too; it isn't signed.
static Json ReadForm(const std::string& body, const std::string& contentType) {
    Json fields = Json::object();
    const std::string mark = "--" + contentType.substr(std::min(contentType.find("boundary=") + 9, contentType.size()));
    for (std::size_t at = body.find(mark); at != body.npos;) {
        const std::size_t next = body.find(mark, at + mark.size());
        const std::string part = body.substr(at, next == body.npos ? next : next - at - 2);
        const std::size_t name = part.find("name=\""), start = part.find("\r\n\r\n");
        if (name != part.npos && start != part.npos)
            fields[part.substr(name + 6, part.find('"', name + 6) - name - 6)] = part.substr(start + 4);
        at = next;
    }
    return fields;
}

std::optional<std::string> PublisherServer::Answer(const std::string& path, const std::string& body,
                                                   const std::string& contentType) {
    const auto call = calls.find(path);
    if (call == calls.end()) return {};
    const bool isForm = contentType.starts_with("multipart/");
    Json fields = isForm ? ReadForm(body, contentType) : Json::parse(body, nullptr, false);
    if (!fields.is_object()) fields = Json::object();
    Json archive;
    if (isForm && fields.contains("archive")) archive = fields["archive"], fields.erase("archive");

    if (const int code = Check(fields, call->second); code != Fine) return Json{{"code", code}, {"data", ""}}.dump();
    if (!archive.is_null()) fields["archive"] = archive;
    heard.emplace_back(path, fields);
    told = call->second.content;
    Json data = (this->*call->second.answer)(fields);
    if (call->second.key != Key::None)
        data = *Brindlekit::jm_encryptUseDESByKey(data.dump(-1, ' ', false, Json::error_handler_t::replace),
                                                  KeyFor(call->second.key, fields), settings.iv);
    return Json{{"code", Fine}, {"data", data}}.dump();
}

int PublisherServer::Check(const Json& fields, const Call& call) {
    if (!call.isSigned) return Fine;
    const double now = settings.clock
                           ? settings.clock()
                           : std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
    if (TextIn(fields, "gameid") != settings.gameId) return WrongGame;
    if (std::abs(std::atof(TextIn(fields, "timestamp").c_str()) - now) > patience) return WrongTime;
    if (TextIn(fields, "sign") != SignatureOf(fields, settings.secret)) return WrongSignature;
    std::erase_if(nonces, [&](const auto& each) { return now - each.second > 2 * patience; });
    if (TextIn(fields, "nonce").empty() || !nonces.emplace(TextIn(fields, "nonce"), now).second) return WrongNonce;
    return call.isSession && !UserOf(fields) ? WrongToken : Fine;
}

Json* PublisherServer::UserOf(const Json& fields) {
    for (auto& [mark, user] : users.items())
        if (user["token"] == fields.value("token", "") && user["id"] == fields.value("userid", "")) return &user;
    return nullptr;
}

// Whoever has logged in expects his own key, even in calls that don't say who he is. Those that name a channel come from
// somebody who has never logged in.
std::string PublisherServer::KeyFor(Key key, const Json& fields) const {
    const std::string token = fields.contains("token")     ? TextIn(fields, "token")
                              : fields.contains("channel") ? ""
                                                           : lastToken;
    if (key == Key::Secret || token.empty()) return settings.secret.substr(0, 8);
    return token.substr(0, 4) + settings.secret.substr(0, 4);
}

Json PublisherServer::Tell(const Json&) { return told.empty() ? Json("ok") : content.value(told, Json::object()); }

Json PublisherServer::Login(const Json& fields) {
    Json& user = users[TextIn(fields, "markid")];
    if (user.is_null())
        user = {
            {"id", fmt::format("user-{}", users.size())}, {"archive", ""}, {"version", 0}, {"scores", Json::object()}};
    user["name"] = TextIn(fields, "name");
    user["token"] = lastToken = SignatureOf(fields, "token");
    return {{"userid", user["id"]}, {"tokenid", user["token"]}};
}

// The newer archive counts.
Json PublisherServer::Sync(const Json& fields) {
    Json& user = *UserOf(fields);
    const int version = std::atoi(TextIn(fields, "archiveVersion").c_str());
    if (version > user["version"].get<int>()) user["archive"] = TextIn(fields, "archive"), user["version"] = version;
    return {{"archive", user["archive"]}, {"archiveVersion", user["version"]}};
}

Json PublisherServer::UploadScore(const Json& fields) {
    Json& best = (*UserOf(fields))["scores"][TextIn(fields, "rankingid")];
    const std::int64_t score = std::atoll(TextIn(fields, "score").c_str());
    if (best.is_null() || best.get<std::int64_t>() < score) best = score;
    return "ok";
}

Json PublisherServer::GetUserRank(const Json& fields) {
    const std::string ranking = TextIn(fields, "rankingid");
    const Json own = (*UserOf(fields))["scores"].value(ranking, Json(0));
    const auto isBetter = [&](const Json& user) { return user["scores"].value(ranking, Json(0)) > own; };
    return {{"score", own}, {"rank", 1 + std::ranges::count_if(users, isBetter)}};
}

Json PublisherServer::Leaderboard(const Json&) {
    Json board = Json::array();
    for (const Json& user : users) board.push_back({{"name", user["name"]}, {"scores", user["scores"]}});
    return board;
}
