#include "game/online/http_client.h"
#include "engine/base/log.h"
#include "engine/system/application.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

std::string WebRequestHandle::ErrorText() const {
    if (!HasError()) return "";
    if (IsNetworkError()) return fmt::format("network: {}", error);
    return fmt::format("the server answered {}{}", status, IsOk() ? " without a bundle" : "");
}

void WebRequestHandle::LoadAssetBundle(std::uint32_t checksum) {
    if (result || HasError()) return;
    cancelled = !Guard(nullptr, "bundle", [&] { result = std::make_shared<AssetBundle>(std::move(body), checksum); });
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

// The fields of a form are separated by a line that none of them contains.
static std::string FindBoundary(const WebForm& form) {
    std::string boundary = "lumbrook";
    const auto contains = [&](const auto& field) { return field.second.find(boundary) != std::string::npos; };
    while (std::ranges::any_of(form.fields, contains) || std::ranges::any_of(form.files, contains)) boundary += '+';
    return boundary;
}

int HttpClient::PostForm(Ref<Object> owner, const std::string& path, const WebForm& form, Callback done, int timeout) {
    const std::string boundary = FindBoundary(form);
    std::string body;
    const auto add = [&](const std::string& name, const char* more, const std::string& content) {
        body += fmt::format("--{}\r\nContent-Disposition: form-data; name=\"{}\"{}\r\n\r\n", boundary, name, more);
        body += content + "\r\n";
    };
    for (const auto& [name, text] : form.fields) add(name, "", text);
    for (const auto& [name, bytes] : form.files)
        add(name, "; filename=\"file\"\r\nContent-Type: application/octet-stream", bytes);
    body += fmt::format("--{}--\r\n", boundary);
    return PostBytes(owner, path, std::move(body), {{"Content-Type", "multipart/form-data; boundary=" + boundary}},
                     std::move(done), timeout);
}

int HttpClient::PostQuery(Ref<Object> owner, const std::string& path, const std::string& query, Callback done,
                          int timeout) {
    return PostBytes(owner, path + '?' + query, "", {}, std::move(done), timeout);
}

int HttpClient::PostBytes(Ref<Object> owner, const std::string& path, std::string body, const Fields& headers,
                          Callback done, int timeout) {
    return Call(owner, {baseUrl + path, "POST", std::move(body), headers, timeout}, std::move(done));
}

int HttpClient::Download(Ref<Object> owner, const std::string& path, const std::string& file, Callback done,
                         int timeout) {
    return Call(owner, {.url = baseUrl + path, .timeoutSeconds = timeout, .file = file}, std::move(done));
}

int HttpClient::GetBundle(Ref<Object> owner, const std::string& path, Callback done, int timeout) {
    const auto fetch = [=, client = *this](WebRequestHandle manifest) mutable {
        const std::uint32_t checksum = ParseBundleChecksum(manifest.body);
        manifest.cancelled = checksum == 0;
        if (manifest.HasError()) {
            if (done) done(manifest);
            return;
        }
        const auto load = [=](WebRequestHandle bundle) {
            bundle.text = manifest.body;
            bundle.LoadAssetBundle(checksum);
            if (done) done(bundle);
        };
        client.Get(owner, path, {}, load, timeout);
    };
    return Get(owner, path + ".manifest", {}, fetch, timeout);
}

std::uint32_t HttpClient::ParseBundleChecksum(const std::string& manifest) {
    constexpr std::string_view marker = "CRC: ";
    const std::size_t place = manifest.find(marker);
    std::uint32_t checksum = 0;
    if (place != manifest.npos)
        std::from_chars(manifest.data() + place + marker.size(), manifest.data() + manifest.size(), checksum);
    return checksum;
}
