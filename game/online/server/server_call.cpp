#include "game/online/server/server_call.h"
#include "engine/base/log.h"
#include "framework/toolkit.h"
#include "game/data/tables/json_field.h"
#include "game/data/tables/localization.h"
#include "game/online/http_client.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>

using Brindlekit::Text;

static std::string MakeNonce() {
    static std::random_device chance;  // not that of the game, which goes the same way with and without servers
    return std::to_string(std::uniform_int_distribution(0, 99'999'999)(chance));
}

std::string ServerError(int code) {
    const bool isKnown = code >= 4001 && code <= 4009;
    return Localization::Get(isKnown ? fmt::format("online_error_{}", code) : "online_error");
}

ServerCaller::Fields ServerCaller::Sign(const ServerCall& call, const Values& own, const std::string& nonce) const {
    Fields fields = Fields::object();
    const auto addOwn = [&] {
        for (std::size_t i = 0; i < call.fields.size(); ++i) fields[call.fields[i]] = own.at(i);
    };
    if (call.isSession) fields["userid"] = user.id, fields["token"] = user.token, fields["gameid"] = keys.id;
    else addOwn();
    fields["nonce"] = nonce;
    fields["timestamp"] = seconds;
    if (call.isSession) addOwn();
    else fields["gameid"] = keys.id;
    return Brindlekit::NetworkHelper::sortedDictionary(fields, keys.secret);
}

Text ServerCaller::Open(const std::string& data, ServerCall::Key with) const {
    std::string start = user.token;
    std::erase(start, '-');
    const std::string key =
        with == ServerCall::Key::Session ? start.substr(0, 4) + keys.secret.substr(0, 4) : keys.secret.substr(0, 8);
    const auto bytes = Brindlekit::jm_hexStringConvertToBytesData(keys.vector);
    Brindlekit::Vector vector{};
    if (!bytes || bytes->size() != vector.size()) return {};
    std::ranges::copy(*bytes, vector.begin());
    return Brindlekit::jm_decryptUseDesByKey(data, key, vector, WebAnswer::longestBody);  // saves are long
}

static ServerAnswer Read(const ServerCaller& caller, const ServerCall& call, const WebRequestHandle& handle) {
    if (handle.HasError()) return {.code = -1, .error = handle.ErrorText()};
    const JsonField reply = JsonUtil::Parse(handle.body);
    ServerAnswer answer{.code = reply.Get("code").ToInt(), .text = handle.body};
    if (std::ranges::find(caller.successes, answer.code) == caller.successes.end()) {
        answer.error = ServerError(answer.code);
        return answer;
    }
    const std::string data = reply.Get("data").ToStringValue();
    if (call.opens == ServerCall::Key::None || data.empty()) return answer;
    const Text opened = caller.Open(data, call.opens);
    if (opened) answer.data = *opened;
    else answer = {.code = -1, .error = ServerError(0)};
    return answer;
}

void ServerCaller::Call(const ServerCall& call, const Values& own, Done done, const std::string& file) const {
    if (address.empty() || !HasKeys()) return done({.code = -1, .error = ServerError(0)});
    const auto answered = [caller = *this, call, done = std::move(done)](const WebRequestHandle& handle) {
        const ServerAnswer answer = Read(caller, call, handle);
        LogNote(fmt::format("game server: {}: {} {}", call.path, answer.code, answer.error));
        done(answer);
    };
    const Fields fields = Sign(call, own, MakeNonce());
    HttpClient client(address);
    if (!call.file) {
        client.PostBytes({}, call.path, fields.dump(), {{"Content-Type", "application/json"}}, answered,
                         timeoutSeconds);
        return;
    }
    WebForm form{.files = {{call.file, file}}};
    for (const auto& [key, value] : fields.items())
        form.fields.emplace_back(key, value.is_string() ? value.get<std::string>() : value.dump());
    client.PostForm({}, call.path, form, answered, timeoutSeconds);
}

std::string ServerCaller::PageAddress(const std::string& page) const {
    return address + "/page?" + FormText({{"gameid", keys.id}, {"userid", user.id}, {"page", page}});
}
