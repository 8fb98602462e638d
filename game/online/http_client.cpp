#include "game/online/http_client.h"
#include "engine/system/application.h"

#include <fmt/format.h>

std::string WebRequestHandle::ErrorText() const {
    if (IsOk()) return "";
    return IsNetworkError() ? fmt::format("network: {}", error) : fmt::format("the server answered {}", status);
}

static int Call(Ref<Object> owner, WebRequest request, HttpClient::Callback done) {
    const auto answer = [done = std::move(done)](const WebAnswer& each) {
        if (done) done({each});
    };
    if (Application::IsOnline()) return WebRequests::Send(owner, std::move(request), answer);
    answer({.error = "there is no network"});
    return 0;
}

int HttpClient::Get(Ref<Object> owner, const std::string& path, const Fields& parameters, Callback done, int timeout) {
    const std::string query = parameters.empty() ? "" : '?' + FormText(parameters);
    return Call(owner, {.url = baseUrl + path + query, .timeoutSeconds = timeout}, std::move(done));
}

int HttpClient::Send(Ref<Object> owner, const std::string& path, const Fields& form, Callback done, int timeout) {
    const Fields headers = {{"Content-Type", "application/x-www-form-urlencoded"}};
    return PostBytes(owner, path, FormText(form), headers, std::move(done), timeout);
}

int HttpClient::PostQuery(Ref<Object> owner, const std::string& path, const std::string& query, Callback done,
                          int timeout) {
    return PostBytes(owner, path + '?' + query, "", {}, std::move(done), timeout);
}

int HttpClient::PostBytes(Ref<Object> owner, const std::string& path, std::string body, const Fields& headers,
                          Callback done, int timeout) {
    return Call(owner, {baseUrl + path, "POST", std::move(body), headers, timeout}, std::move(done));
}
