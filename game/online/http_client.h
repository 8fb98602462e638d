#pragma once

#include "engine/system/asset_bundle.h"
#include "engine/system/web_request.h"

// A finished call, or one that was never sent because there is no network.
struct WebRequestHandle : WebAnswer {
    bool cancelled = false;                          // a bundle was asked for, and there is none that can be used
    std::string text = {};                           // of a bundle's manifest
    std::shared_ptr<const AssetBundle> result = {};  // the bundle, which lives as long as somebody holds it

    bool HasError() const { return !IsOk() || cancelled; }
    bool IsNetworkError() const { return !error.empty(); }
    std::string ErrorText() const;  // for the log; empty when all went well

    void LoadAssetBundle(std::uint32_t checksum);  // reads the body as one; later calls do nothing
};

// A form that can hold files.
struct WebForm {
    std::vector<std::pair<std::string, std::string>> fields = {}, files = {};  // by name
};

// Talks to one server. Addresses are below `baseUrl`, or whole ones where that is empty:
//     HttpClient("https://games.example/").Send(this, "login", {{"name", name}}, [this](const WebRequestHandle& answer) {...});
// Without a network the answer comes at once. A call ends silently with its owner.
class HttpClient {
public:
    using Fields = std::vector<std::pair<std::string, std::string>>;
    using Callback = std::function<void(const WebRequestHandle&)>;

    explicit HttpClient(std::string baseUrl = "") : baseUrl(std::move(baseUrl)) {}

    std::string baseUrl;

    // All return the number of the call for WebRequests::Progress and Abort, and wait as long as it takes when they
    // have no timeout.
    int Get(Ref<Object> owner, const std::string& path, const Fields& parameters, Callback done,
            int timeoutSeconds = 0);
    int Send(Ref<Object> owner, const std::string& path, const Fields& form, Callback done, int timeoutSeconds = 0);
    int PostForm(Ref<Object> owner, const std::string& path, const WebForm& form, Callback done,
                 int timeoutSeconds = 0);
    int PostQuery(Ref<Object> owner, const std::string& path, const std::string& query, Callback done,
                  int timeoutSeconds = 0);
    int PostBytes(Ref<Object> owner, const std::string& path, std::string body, const Fields& headers, Callback done,
                  int timeoutSeconds = 0);

    // For what is long: the body goes into a file, which is there only if all went well.
    int Download(Ref<Object> owner, const std::string& path, const std::string& file, Callback done,
                 int timeoutSeconds = 0);
    static std::int64_t GetContentLength(int call) { return WebRequests::ExpectedBytes(call); }  // 0: not yet known

    // Asks for the manifest beside the bundle first, since it has the checksum. The number is that of this first call.
    int GetBundle(Ref<Object> owner, const std::string& path, Callback done, int timeoutSeconds = 0);
    static std::uint32_t ParseBundleChecksum(const std::string& manifest);  // 0: there is none
};
