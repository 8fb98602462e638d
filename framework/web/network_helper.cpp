#include "framework/core/kit.h"
#include "framework/web/wire.h"

#include <openssl/evp.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <random>

namespace Brindlekit {

static constexpr double longest = 30;  // seconds

static std::string Md5(const std::string& text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(text.data(), text.size(), digest, &size, EVP_md5(), nullptr);
    std::string hex = convertToNSString(std::string(reinterpret_cast<char*>(digest), size)).value_or("");
    std::ranges::transform(hex, hex.begin(), [](char each) { return static_cast<char>(std::toupper(each)); });
    return hex;
}

// All values count, in the order of their UTF-16 units, and the secret is one of them.
Json& NetworkHelper::sortedDictionary(Json& dictionary, const std::string& secret) {
    dictionary = Json::parse(WriteJson(dictionary));  // as it will be sent: without characters that are no UTF-8
    dictionary["sign"] = secret;
    std::vector<icu::UnicodeString> values;
    for (const Json& each : dictionary) values.push_back(icu::UnicodeString::fromUTF8(TextOf(each)));
    std::ranges::sort(values, [](const auto& one, const auto& other) { return one.compare(other) < 0; });
    std::string joined;
    for (const auto& each : values) {
        if (&each != &values.front()) joined += '&';
        each.toUTF8String(joined);
    }
    dictionary["sign"] = Md5(joined);
    return dictionary;
}

Json NetworkHelper::getDecryptDicWithDesStr(const Text& text, const std::string& secret) {
    return text ? Decrypt(*text, secret.substr(0, 8)).value_or(Json::object()) : Json::object();
}

std::optional<Json> NetworkHelper::jMByStr(const std::string& text, const std::string& key) {
    return Decrypt(text, key);
}

std::string NetworkHelper::tenCharactersTimeStamp() {
    return std::to_string(std::chrono::duration_cast<std::chrono::seconds>(now().time_since_epoch()).count());
}

std::string NetworkHelper::parseDictionaryToFormattedString(const Json& dictionary) {
    return AFClient::parseDictionaryToFormattedString(dictionary);
}

std::string NetworkHelper::getSignture() { return TheKit().defaults.GetText("Signture").value_or(""); }
void NetworkHelper::setsignture(const Json& value) { TheKit().defaults.Set("Signture", value); }
Json NetworkHelper::getDataDic() {
    return convertJsonStringToNSDictionary(TheKit().defaults.GetText("DataDic")).value_or(Json::object());
}
void NetworkHelper::setDataDic(const Json& dictionary) { TheKit().defaults.Set("DataDic", WriteJson(dictionary)); }

static void Send(WebCall call, NetworkHelper::Completion completion) {
    call.timeout = longest;
    TheKit().web.Send(std::move(call), [=](const WebReply& reply, const std::optional<Error>& error) {
        if (error) LogFailure("Korvane- 网络请求error=", *error);
        completion(error ? Text() : Text(reply.body), reply, error);
    });
}

void NetworkHelper::noworkGetWithURL(const std::string& address, Completion completion) {
    Send({.address = address}, std::move(completion));
}

void NetworkHelper::noworkGetWithURL(const std::string& address, const Json& parameters, Completion completion) {
    Send({.address = address,
          .method = "POST",
          .body = WriteJson(parameters, 2),
          .headers = {{"Content-Type", "application/json"}}},
         std::move(completion));
}

void NetworkHelper::feedBackSubmitWithMsg(const std::string& message, const std::string& contact,
                                          const std::string& documentInfo, const std::string& device,
                                          const std::string& countryCode, Answer completion) {
    const Text gameID = TheKit().defaults.GetText("GameID");
    const std::string secret = TheKit().gameSecret;
    if (!isEffective(gameID) || secret.empty()) {
        completion({}, {}, Error{.domain = "NSLocalizedDescription", .code = 4001, .description = noGameId});
        return;
    }
    static std::random_device random;
    const std::string& version = TheKit().options.version;
    Json fields = {{"appVer", version.empty() ? "0" : version},
                   {"msg", message},
                   {"contact", contact},
                   {"documentinfo", documentInfo},
                   {"device", device},
                   {"countryCode", countryCode},
                   {"nonce", std::to_string(10000 + random() % 10001)},
                   {"timestamp", std::stoll(tenCharactersTimeStamp())},
                   {"gameid", *gameID}};
    const Text base = getBaseUrlFromUserDefaults();
    const auto answered = [=](const Text& data, const WebReply& reply, const std::optional<Error>& error) {
        auto answer = convertJsonStringToNSDictionary(data);
        if (answer && NumberIn(*answer, "code") == 200) {
            (*answer)["data"] = getDecryptDicWithDesStr(TextIn(*answer, "data"), secret);
            LogDebug("Korvane- 解析出的字典为：" + WriteJson(*answer, 2));
            setDataDic(*answer);
        }
        completion(answer, reply, error);
    };
    noworkGetWithURL((isEffective(base) ? *base : Setting("overseasApi")) + "/api/Feedback/Submit",
                     sortedDictionary(fields, secret), answered);
}

std::optional<Json> SaveData::getDataDic() const {
    return convertJsonStringToNSDictionary(TheKit().defaults.GetText("BaseData"));
}
void SaveData::saveDataWithStr(const std::string& text) { TheKit().defaults.Set("BaseData", text); }

}
