#pragma once

#include "engine/base/ref.h"
#include "engine/base/services.h"

#include <functional>
#include <memory>
#include <utility>
#include <vector>

// One call to a web server. It runs beside the game; the answer comes on the main thread at the start of a frame.
struct WebRequest {
    std::string url;
    std::string method = "GET";
    std::string body;
    std::vector<std::pair<std::string, std::string>> headers;
    int timeoutSeconds = 0;  // 0: none
};

struct WebAnswer {
    long status = 0;    // 0 when no answer came
    std::string error;  // of the network; empty when an answer came, whatever its status
    std::string body;
    std::vector<std::pair<std::string, std::string>> headers;

    bool IsOk() const { return error.empty() && status >= 200 && status < 300; }
    std::string Header(std::string_view name) const;  // upper and lower case are the same; empty when missing
};

class WebRequests {
public:
    WebRequests();
    ~WebRequests();  // ends those that still run

    // Returns a number to ask for its progress or to end it. The call ends silently with its owner.
    static int Send(Ref<Object> owner, WebRequest request, std::function<void(const WebAnswer&)> done);
    static float Progress(int id);  // 0 to 1
    static std::int64_t ReceivedBytes(int id);
    static void Abort(int id);  // `done` is not called

    void Deliver();  // part of a frame

private:
    struct Worker;
    std::unique_ptr<Worker> worker;
};
