#pragma once

#include "engine/system/web_request.h"

// A finished call, or one that was never sent because there is no network.
struct WebRequestHandle : WebAnswer {
    bool HasError() const { return !IsOk(); }
    bool IsNetworkError() const { return !error.empty(); }
    std::string ErrorText() const;  // for the log; empty when all went well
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
    int PostQuery(Ref<Object> owner, const std::string& path, const std::string& query, Callback done,
                  int timeoutSeconds = 0);
    int PostBytes(Ref<Object> owner, const std::string& path, std::string body, const Fields& headers, Callback done,
                  int timeoutSeconds = 0);
};
