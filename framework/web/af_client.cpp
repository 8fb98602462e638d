#include "framework/core/files.h"
#include "framework/core/kit.h"
#include "framework/platform/reachability.h"
#include "framework/toolkit.h"
#include "framework/tools_manager.h"
#include "framework/web/wire.h"

#include <fmt/format.h>

#include <filesystem>

namespace Brindlekit {

static constexpr double patience = 15;  // seconds

static std::string Form(const Json& parameters) {
    std::string text;
    for (const auto& [key, value] : parameters.items())
        text += '&' + Escaped(key, "-._~") + '=' + Escaped(TextOf(value), "-._~");
    return text.empty() ? text : text.substr(1);
}

static std::string WithQuery(const std::string& address, const Json& parameters) {
    const std::string form = Form(parameters);
    return form.empty() ? address : address + (address.find('?') == address.npos ? "?" : "&") + form;
}

static std::vector<std::pair<std::string, std::string>> AboutUs() {
    return {{"idfa", Unitls::getDeviceIDFA().value_or("")},
            {"av", TheKit().options.version},
            {"ov", Unitls::getDeviceSystomVersion()}};
}

static std::optional<Error> FaultOf(const WebReply& reply, bool checksType) {
    if (reply.status / 100 != 2)
        return MakeError(WebFault::BadStatus, fmt::format("the server answered with status {}", reply.status));
    if (!checksType) return {};
    for (const char* type : {"application/json", "text/json", "text/javascript", "text/html"})
        if (reply.contentType.starts_with(type)) return {};
    return MakeError(WebFault::Unreadable, "an answer of the type " + reply.contentType);
}

// Hands a JSON answer on, or tells why there is none. Whoever only gets may also get another text.
static Web::Done Answer(Completed completed, Failed failed, bool isPost = true) {
    return [=](const WebReply& reply, std::optional<Error> error) {
        if (!error) error = FaultOf(reply, isPost);
        auto object = error ? std::nullopt : ParseJson(reply.body);
        if (!object && !isPost) object = Json();
        if (!error && !object) error = MakeError(WebFault::Unreadable, "the answer is no JSON");
        if (error) {
            if (failed) failed(*error);
            LogFailure("KrSdk- 网络请求回调失败，原因：", *error);
            return;
        }
        if (completed) completed(*object, isPost && object->is_object() ? WriteJson(*object, 2) : reply.body);
        LogDebug("KrSdk- 网络请求回调成功");
    };
}

void AFClient::POST_Path(const std::string& address, const Json& parameters, Completed completed, Failed failed) {
    WebCall call = {
        .address = address, .method = "POST", .body = WriteJson(parameters), .headers = AboutUs(), .timeout = patience};
    call.headers.emplace_back("Content-Type", "application/json");
    TheKit().web.Send(std::move(call), Answer(completed, failed));
}

void AFClient::GET_Path(const std::string& path, const Json& parameters, Completed completed, Failed failed) {
    const std::string address = path.starts_with("http") ? path : Setting("baseURL") + path;
    TheKit().web.Send({.address = WithQuery(address, parameters), .headers = AboutUs(), .timeout = patience},
                      Answer(completed, failed, false));
}

static Text FilePart(const AFClient::File& file, const std::string& boundary) {  // none: it can't be read
    std::string name = file.fileName, type = file.isVoice && file.data ? "voice/mp4" : "image/jpeg";
    if (name.empty() && !file.data) {
        name = std::filesystem::path(file.url).filename();
        type = "application/octet-stream";
    }
    const auto quoted = [](std::string text) {  // it must not end the header
        std::erase_if(text, [](char each) { return each == '"' || each == '\r' || each == '\n'; });
        return text;
    };
    const Text content = file.data ? file.data : ReadWhole(file.url.substr(file.url.starts_with("file://") ? 7 : 0));
    if (!content) return {};
    return fmt::format(
        "--{}\r\nContent-Disposition: form-data; name=\"{}\"; filename=\"{}\"\r\nContent-Type: {}\r\n\r\n{}\r\n",
        boundary, quoted(file.name), quoted(name), type, *content);
}

void AFClient::Upload_Path(const std::string& path, const Json& parameters, const std::vector<File>& files,
                           Completed completed, Failed failed) {
    const std::string boundary = "part-" + MakeId();
    std::string body;
    for (const auto& [key, value] : parameters.items())
        body += fmt::format("--{}\r\nContent-Disposition: form-data; name=\"{}\"\r\n\r\n{}\r\n", boundary, key,
                            TextOf(value));
    for (const File& each : files) {
        const Text part = FilePart(each, boundary);
        if (!part) {
            const Error error = MakeError(WebFault::NoFile, each.url + " cannot be read");
            TheKit().timers.After(0, [error, answer = Answer(completed, failed)] { answer({}, error); });
            return;
        }
        body += *part;
    }
    TheKit().web.Send({.address = path.starts_with("http") ? path : "https://" + path,
                       .method = "POST",
                       .body = body + "--" + boundary + "--\r\n",
                       .headers = {{"Content-Type", "multipart/form-data; boundary=" + boundary}}},
                      Answer(completed, failed), [](double part) { LogDebug(fmt::format("{:f}", part)); });
}

void AFClient::downloadFileWithURL(const std::string& address, const Json& parameters, const std::string& savedPath,
                                   std::function<void(const WebReply&, const std::string& file)> success,
                                   Failed failure, std::function<void(double part)> progress) {
    const auto done = [=](const WebReply& reply, std::optional<Error> error) {
        if (!error) error = FaultOf(reply, false);
        if (error && failure) failure(*error);
        if (!error && success) success(reply, savedPath);
    };
    TheKit().web.Send({.address = WithQuery(address, parameters), .file = savedPath}, done, std::move(progress));
}

void AFClient::netWorkStatus() {
    Reachability& network = Shared<Reachability>();
    network.Start();
    network.onChange = [&network] { Log(fmt::format("{}", static_cast<int>(network.Status()))); };
}

std::string AFClient::parseDictionaryToFormattedString(const Json& dictionary) {
    std::string text;
    for (const auto& [key, value] : dictionary.items()) text += (text.empty() ? "" : "&") + key + "=" + TextOf(value);
    return text;
}

}
