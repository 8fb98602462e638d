#pragma once

#include "engine/base/ref.h"
#include "engine/base/services.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// One call to a web server. It runs beside the game; the answer comes on the main thread at the start of a frame.
struct WebRequest {
    std::string url = {};
    std::string method = "GET";
    std::string body = {};
    std::vector<std::pair<std::string, std::string>> headers = {};
    int timeoutSeconds = 0;  // 0: none
    // Where the body of the answer goes; the file is there only if all went well. None: it goes into the answer.
    std::string file = {};
};

struct WebAnswer {
    static constexpr std::size_t longestBody = 16 << 20;  // wherever it goes

    long status = 0;         // 0 when no answer came
    std::string error = {};  // of the network; empty when an answer came, whatever its status
    std::string body = {};
    std::vector<std::pair<std::string, std::string>> headers = {};

    bool IsOk() const { return error.empty() && status >= 200 && status < 300; }
    std::string Header(std::string_view name) const;  // upper and lower case are the same; empty when missing
};

class WebRequests {
public:
    WebRequests();
    ~WebRequests();  // ends those that still run

    // Returns a number to ask for its progress or to end it. The call ends silently with its owner.
    static int Send(Ref<Object> owner, WebRequest request, std::function<void(const WebAnswer&)> done);
    static float Progress(int id);              // 0 to 1, of the answer
    static std::int64_t ReceivedBytes(int id);  // of the answer's body
    static std::int64_t ExpectedBytes(int id);  // the length of that body; 0 while nobody knows
    static void Abort(int id);                  // `done` is not called

    // Answers instead of the network when it is set, in the next frame, or after so many seconds. Tests have no other
    // network.
    std::function<WebAnswer(const WebRequest&)> standIn;
    float standInSeconds = 0;

    void Deliver();  // part of a frame

private:
    struct Call;
    struct Worker;
    Call* Find(int id);

    std::vector<std::shared_ptr<Call>> calls;  // in the order of Send
    int lastId = 0;
    std::unique_ptr<Worker> worker;  // from the first call on
};

std::string HostOf(const std::string& address);  // as a call would find it; empty when it is no address

// Only there may an address begin with http: what goes to other machines has to be encrypted.
bool IsOnThisMachine(const std::string& address);

// Text for the query of an address or for the body of a form, with everything escaped: "name=Tom%20Hill&level=3".
std::string FormText(const std::vector<std::pair<std::string, std::string>>& fields);
