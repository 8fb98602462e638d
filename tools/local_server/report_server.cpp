#include "tools/local_server/report_server.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;
using Json = Brindlekit::Json;
using Fields = LocalServer::Fields;

static Json Answer(int code, const std::string& message, const Json& data = Json::object()) {
    return {{"code", code}, {"message", message}, {"data", data}};
}
static Json Success(const Json& data = Json::object()) { return Answer(0, "", data); }

static std::string Get(const Fields& fields, const std::string& key) {
    const auto found = fields.find(key);
    return found == fields.end() ? "" : found->second;
}

static std::string Md5(const std::string& text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(text.data(), text.size(), digest, &size, EVP_md5(), nullptr);
    return fmt::format("{:02x}", fmt::join(digest, digest + size, ""));
}

// The last three digits of the time choose characters of the application's id. They go into the text: one behind its third
// character, one before its fifth from the end, one before the eleventh.
static std::string SignatureOf(const std::string& text, const Fields& fields) {
    const std::string application = Get(fields, "application"), time = "000" + Get(fields, "time");
    std::string chosen;
    for (const char digit : time.substr(time.size() - 3))
        chosen += application[std::min<std::size_t>(digit - '0', application.size() - 1)];
    std::string mixed = text.substr(0, 3) + chosen[0] + text.substr(std::min<std::size_t>(3, text.size()));
    for (const auto& [fromEnd, character] : {std::pair(5, chosen[1]), std::pair(11, chosen[2])}) {
        const std::size_t place = std::max(0, static_cast<int>(mixed.size()) - fromEnd);
        mixed = mixed.substr(0, place) + character + mixed.substr(place);
    }
    return Md5(mixed);
}

static bool IsSigned(const Fields& fields, const std::string& text) {
    const std::string time = Get(fields, "time");
    return !Get(fields, "application").empty() && !time.empty() && std::ranges::all_of(time, isdigit) &&
           Get(fields, "sign") == SignatureOf(text, fields);
}

static std::string UserText(const Fields& fields) {
    return Get(fields, "application") + Get(fields, "time") + Get(fields, "user");
}

static const Json wrongSignature = Answer(10130, "the signature is wrong");
static const Json unknownUser = Answer(10133, "this is no user");

static bool IsUser(const std::string& id) { return id.starts_with("user-") && id.find('/') == id.npos; }

namespace {
class ReportServer {
public:
    explicit ReportServer(std::string folder) : folder(std::move(folder)) {}

    std::optional<Json> Reply(const std::string& path, const Fields& fields) const {
        const std::string tracker = "/tracker/";
        if (path == "/reports/register") return Register(fields);
        if (path == "/reports/records") return Keep(fields);
        if (path == "/reports/value") return TellValue(fields);
        if (path == "/reports/query") return Query(fields);
        if (path.starts_with(tracker)) return Track(path.substr(tracker.size()), fields);
        return {};
    }

private:
    Json Register(const Fields& fields) const;
    Json Keep(const Fields& fields) const;
    Json TellValue(const Fields& fields) const;
    Json Query(const Fields& fields) const;
    Json Track(const std::string& what, const Fields& fields) const;

    fs::path FolderOf(const std::string& user) const {  // also of one who was here before this server
        const fs::path home = folder / "reports" / user;
        fs::create_directories(home);
        return home;
    }

    const fs::path folder;
};
}

// One device is one user, however often it asks.
Json ReportServer::Register(const Fields& fields) const {
    std::string text;
    for (const auto& [key, value] : fields)
        if (key != "sign") text += value;
    if (!IsSigned(fields, text)) return wrongSignature;
    const std::string user = "user-" + Md5(Get(fields, "device")).substr(0, 8);
    FolderOf(user);
    return Success({{"user", user}});
}

Json ReportServer::Keep(const Fields& fields) const {
    const std::string user = Get(fields, "user");
    if (!IsSigned(fields, UserText(fields))) return wrongSignature;
    if (!IsUser(user)) return unknownUser;
    const Json records = Json::parse(Get(fields, "data"), nullptr, false);
    if (!records.is_array() || records.empty() || records.size() > 20) return Answer(2, "this is no batch of records");
    for (const Json& each : records) {
        if (!each.is_object() || !each.value("time", Json()).is_number_integer() || !each.contains("event"))
            return Answer(2, "this is no record: " + each.dump());
        const fs::path file = FolderOf(user) / (each["time"].dump() + ".json");
        if (fs::exists(file) && Json::parse(std::ifstream(file)) != each)
            return Answer(3, "another record has this time: " + each.dump());
        std::ofstream(file) << each;
    }
    return Success();
}

Records ReadReports(const std::string& folder) {
    Records records;
    for (const auto& each : fs::recursive_directory_iterator(folder + "/reports"))
        if (each.is_regular_file()) records.push_back(Json::parse(std::ifstream(each.path())));
    std::ranges::sort(records, {}, [](const Json& each) { return each["time"].get<std::int64_t>(); });
    return records;
}

// How many records there are of him.
Json ReportServer::TellValue(const Fields& fields) const {
    const std::string user = Get(fields, "user");
    if (!IsSigned(fields, UserText(fields))) return wrongSignature;
    if (!IsUser(user)) return unknownUser;
    return Success({{"value", std::distance(fs::directory_iterator(FolderOf(user)), {})}});
}

Json ReportServer::Query(const Fields& fields) const {
    std::string text;
    for (const char* key : {"application", "time", "key", "resources", "kind"}) text += Get(fields, key);
    if (!IsSigned(fields, text)) return wrongSignature;
    const Json answers = LocalServer::ReadJson(folder / "query_answers.json");
    const std::string answer = answers.value(Get(fields, "key"), "{}");
    const std::string signature = SignatureOf(Get(fields, "application") + Get(fields, "time") + answer, fields);
    return Success({{"text", answer}, {"sign", signature}});
}

Json ReportServer::Track(const std::string& what, const Fields& fields) const {
    for (const char* key : {"key", "second_key", "device", "type"})
        if (Get(fields, key).empty()) return Answer(2, fmt::format("there is no {}", key));
    fs::create_directories(folder);
    std::ofstream(folder / "tracker.txt", std::ios::app) << what << ' ' << Json(fields) << '\n';
    return Answer(1, "");
}

LocalServer::Part ServeReports(const std::string& folder) {
    return [server = ReportServer(folder)](const LocalServer::Request& request) -> std::optional<LocalServer::Reply> {
        const auto answer =
            server.Reply(request.path, LocalServer::ReadForm(request.query.empty() ? request.body : request.query));
        return answer ? std::optional(LocalServer::Reply{.body = answer->dump()}) : std::nullopt;
    };
}
